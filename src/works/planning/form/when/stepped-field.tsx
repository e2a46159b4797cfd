import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../../../ui/kit/controls/pos-icon-button';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';
import { Field } from '../field';
import { SelectField } from '../select-field';

interface SteppedFieldProps<Value> {
  label: string;
  value: Value;
  textOf: (value: Value) => string;
  onChange: (value: Value) => void;
  /** The steppers of the dialog: each moves the draft. */
  children: (draft: Value, move: (by: (draft: Value) => Value) => void) => ReactNode;
}

/** A day or a time, changed by taps. */
export function SteppedField<Value>({ label, value, textOf, onChange, children }: SteppedFieldProps<Value>) {
  /** Null while the dialog is closed. */
  const [draft, setDraft] = useState<Value | null>(null);
  const close = () => setDraft(null);
  const shown = draft ?? value;
  const text = textOf(value);
  return (
    <Field label={label}>
      <SelectField value={text} accessibilityLabel={`${label}: ${text}`} onPress={() => setDraft(() => value)} />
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
        {children(shown, (by) => setDraft((last) => (last === null ? null : by(last))))}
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
