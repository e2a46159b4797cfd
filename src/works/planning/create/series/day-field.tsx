import { longDayLabel } from '../../../../domain/works/labels/day-labels';
import { addDays, addMonths } from '../../../../domain/works/times/calendar-days';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { SteppedField, Stepper } from '../../form/when/stepped-field';

interface DayFieldProps {
  label: string;
  value: string;
  onChange: (day: string) => void;
}

const UNITS = [
  { unit: 'Giorno', move: addDays },
  { unit: 'Mese', move: addMonths },
  { unit: 'Anno', move: (day: string, years: number) => addMonths(day, 12 * years) },
] as const;

export function DayField(field: DayFieldProps) {
  return (
    <SteppedField {...field} textOf={longDayLabel}>
      {(shown, change) => (
        <>
          <PosText weight="bold" style={{ textAlign: 'center' }}>
            {longDayLabel(shown)}
          </PosText>
          {UNITS.map(({ unit, move }) => {
            const by = (steps: number) => () => change((day) => move(day, steps));
            return (
              <Stepper
                key={unit}
                value={unit}
                back={{ label: `${unit} prima`, onPress: by(-1) }}
                on={{ label: `${unit} dopo`, onPress: by(1) }}
              />
            );
          })}
        </>
      )}
    </SteppedField>
  );
}
