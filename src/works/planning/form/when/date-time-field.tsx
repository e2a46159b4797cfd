import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { shortDayLabel } from '../../../../domain/works/labels/day-labels';
import { addMinutes, clockLabel, MINUTE_STEP, stepDay, wallLabel } from '../../../../domain/works/times/day-time';
import type { DayTime } from '../../../../domain/works/times/day-time';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../../../ui/kit/controls/pos-icon-button';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';
import { Field } from '../field';
import { SelectField } from '../select-field';

interface DateTimeFieldProps {
  label: string;
  value: DayTime;
  onChange: (value: DayTime) => void;
}

/** A day and a time on the location's clock, changed by taps. */
export function DateTimeField({ label, value, onChange }: DateTimeFieldProps) {
  /** Null while the dialog is closed. */
  const [draft, setDraft] = useState<DayTime | null>(null);
  const close = () => setDraft(null);
  const shown = draft ?? value;
  const text = wallLabel(value);
  const move = (by: (time: DayTime) => DayTime) => setDraft((time) => time && by(time));
  return (
    <Field label={label}>
      <SelectField value={text} accessibilityLabel={`${label}: ${text}`} onPress={() => setDraft(value)} />
      <PosDialog
        visible={draft !== null}
        title={label}
        onDismiss={close}
        cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={close} />}
        actions={
          <PosButton
            label="Fatto"
            onPress={() => {
              onChange(shown);
              close();
            }}
          />
        }
      >
        <Stepper
          value={shortDayLabel(shown.day)}
          back={{ label: 'Giorno prima', onPress: () => move((time) => stepDay(time, -1)) }}
          on={{ label: 'Giorno dopo', onPress: () => move((time) => stepDay(time, 1)) }}
        />
        <Stepper
          value={clockLabel(shown.minutes)}
          back={{ label: 'Ora prima', onPress: () => move((time) => addMinutes(time, -MINUTE_STEP)) }}
          on={{ label: 'Ora dopo', onPress: () => move((time) => addMinutes(time, MINUTE_STEP)) }}
        />
      </PosDialog>
    </Field>
  );
}

interface Step {
  label: string;
  onPress: () => void;
}

export function Stepper({ value, back, on }: { value: string; back: Step; on: Step }) {
  return (
    <View style={styles.stepper}>
      <PosIconButton icon="chevron-left" {...back} />
      <PosText weight="medium" style={styles.value}>
        {value}
      </PosText>
      <PosIconButton icon="chevron-right" {...on} />
    </View>
  );
}

const styles = StyleSheet.create({
  stepper: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: spacing.md },
  value: { minWidth: 96, textAlign: 'center' },
});
