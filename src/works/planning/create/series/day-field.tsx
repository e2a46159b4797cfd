import { longDayLabel } from '../../../../domain/works/labels/day-labels';
import { addMonths } from '../../../../domain/works/times/calendar-days';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { DAY_HOW, DayStepper } from '../../form/when/day-stepper';
import { SteppedField, Stepper } from '../../form/when/stepped-field';

interface DayFieldProps {
  label: string;
  value: string;
  onChange: (day: string) => void;
}

const UNITS = [
  { unit: 'Mese', months: 1 },
  { unit: 'Anno', months: 12 },
];

export function DayField(field: DayFieldProps) {
  return (
    <SteppedField {...field} textOf={longDayLabel}>
      {(day, edit) => (
        <>
          <DayStepper day={day} edit={edit} />
          {UNITS.map(({ unit, months }) => {
            const by = (step: number) => () => edit(DAY_HOW, (last) => addMonths(last, step));
            return (
              <Stepper
                key={unit}
                back={{ label: `${unit} prima`, onPress: by(-months) }}
                on={{ label: `${unit} dopo`, onPress: by(months) }}
              >
                <PosText weight="medium" style={{ textAlign: 'center' }}>
                  {unit}
                </PosText>
              </Stepper>
            );
          })}
        </>
      )}
    </SteppedField>
  );
}
