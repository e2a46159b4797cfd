import { StyleSheet } from 'react-native';
import { typedMinutes } from '../../../../domain/time/typed-time';
import { addMinutes, clockLabel, MINUTE_STEP, wallLabel, type DayTime } from '../../../../domain/works/times/day-time';
import { TypedValue } from '../../../../ui/kit/controls/typed-value';
import { Stack } from '../../../../ui/kit/layout/stack';
import { DayStepper } from './day-stepper';
import { SteppedField, Stepper } from './stepped-field';

interface DateTimeFieldProps {
  label: string;
  value: DayTime;
  onChange: (value: DayTime) => void;
}

const HOW = 'Scrivi l’ora così: 9:30.';

/** A day and a time on the location's clock. */
export function DateTimeField(field: DateTimeFieldProps) {
  return (
    <SteppedField {...field} textOf={wallLabel}>
      {({ day, minutes }, edit) => {
        const by = (step: number) => () => edit(HOW, (time) => addMinutes(time, step));
        return (
          <Stack>
            <DayStepper
              day={day}
              edit={(how, change) => edit(how, change && ((time) => ({ ...time, day: change(time.day) })))}
            />
            <Stepper
              back={{ label: 'Ora prima', onPress: by(-MINUTE_STEP) }}
              on={{ label: 'Ora dopo', onPress: by(MINUTE_STEP) }}
            >
              <TypedValue
                label="Ora"
                value={minutes}
                textOf={clockLabel}
                read={typedMinutes}
                onTyped={(typed) => edit(HOW, typed === null ? null : (time) => ({ ...time, minutes: typed }))}
                style={styles.centred}
              />
            </Stepper>
          </Stack>
        );
      }}
    </SteppedField>
  );
}

const styles = StyleSheet.create({ centred: { textAlign: 'center' } });
