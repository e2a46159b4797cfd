import { shortDayLabel } from '../../../../domain/works/labels/day-labels';
import { addMinutes, clockLabel, MINUTE_STEP, stepDay, wallLabel } from '../../../../domain/works/times/day-time';
import type { DayTime } from '../../../../domain/works/times/day-time';
import { SteppedField, Stepper } from './stepped-field';

interface DateTimeFieldProps {
  label: string;
  value: DayTime;
  onChange: (value: DayTime) => void;
}

/** A day and a time on the location's clock. */
export function DateTimeField(field: DateTimeFieldProps) {
  return (
    <SteppedField {...field} textOf={wallLabel}>
      {({ day, minutes }, move) => (
        <>
          <Stepper
            value={shortDayLabel(day)}
            back={{ label: 'Giorno prima', onPress: () => move((time) => stepDay(time, -1)) }}
            on={{ label: 'Giorno dopo', onPress: () => move((time) => stepDay(time, 1)) }}
          />
          <Stepper
            value={clockLabel(minutes)}
            back={{ label: 'Ora prima', onPress: () => move((time) => addMinutes(time, -MINUTE_STEP)) }}
            on={{ label: 'Ora dopo', onPress: () => move((time) => addMinutes(time, MINUTE_STEP)) }}
          />
        </>
      )}
    </SteppedField>
  );
}
