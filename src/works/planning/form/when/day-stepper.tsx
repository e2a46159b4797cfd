import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { typedDay } from '../../../../domain/time/typed-time';
import { longDayLabel, numericDay } from '../../../../domain/works/labels/day-labels';
import { addDays } from '../../../../domain/works/times/calendar-days';
import { TypedValue } from '../../../../ui/kit/controls/typed-value';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { Stepper, type EditPart } from './stepped-field';

export const DAY_HOW = 'Scrivi il giorno così: 24/12/2026.';

/** The day of a dialog, by its name too: a wrong one is seen there first. */
export function DayStepper({ day, edit }: { day: string; edit: EditPart<string> }) {
  const [near] = useState(day);
  const by = (days: number) => () => edit(DAY_HOW, (last) => addDays(last, days));
  return (
    <>
      <PosText weight="bold" style={styles.centred}>
        {longDayLabel(day)}
      </PosText>
      <Stepper back={{ label: 'Giorno prima', onPress: by(-1) }} on={{ label: 'Giorno dopo', onPress: by(1) }}>
        <TypedValue
          label="Giorno"
          value={day}
          textOf={numericDay}
          read={(text) => typedDay(text, near)}
          onTyped={(typed) => edit(DAY_HOW, typed === null ? null : () => typed)}
          style={styles.centred}
        />
      </Stepper>
    </>
  );
}

const styles = StyleSheet.create({ centred: { textAlign: 'center' } });
