import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../../../ui/kit/controls/pos-icon-button';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { spacing } from '../../../../ui/kit/theme';
import { Field } from '../field';
import { SelectField } from '../select-field';

/** Changes the draft; null says that a part of it can't be read, and `how` tells how that is typed. */
export type EditPart<Value> = (how: string, change: ((draft: Value) => Value) | null) => void;

interface SteppedFieldProps<Value> {
  label: string;
  value: Value;
  textOf: (value: Value) => string;
  onChange: (value: Value) => void;
  /** The parts of the dialog. */
  children: (draft: Value, edit: EditPart<Value>) => ReactNode;
}

/** A day or a time, typed or changed by taps. */
export function SteppedField<Value>({ label, value, textOf, onChange, children }: SteppedFieldProps<Value>) {
  /** Null while the dialog is closed. */
  const [draft, setDraft] = useState<Value | null>(null);
  const [unread, setUnread] = useState<readonly string[]>([]);
  const [problem, setProblem] = useState<string | null>(null);
  const shown = draft ?? value;
  const text = textOf(value);

  const edit: EditPart<Value> = (how, change) => {
    setUnread((parts) => [...parts.filter((part) => part !== how), ...(change ? [] : [how])]);
    setProblem(null);
    if (change) setDraft((last) => (last === null ? null : change(last)));
  };

  function close(): void {
    setDraft(null);
    setUnread([]);
    setProblem(null);
  }

  function finish(): void {
    if (unread[0]) return setProblem(unread[0]);
    onChange(shown);
    close();
  }

  return (
    <Field label={label}>
      <SelectField value={text} accessibilityLabel={`${label}: ${text}`} onPress={() => setDraft(() => value)} />
      <PosDialog
        visible={draft !== null}
        title={label}
        problem={problem}
        onDismiss={close}
        cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={close} />}
        actions={<PosButton label="Fatto" onPress={finish} />}
      >
        {children(shown, edit)}
      </PosDialog>
    </Field>
  );
}

interface Step {
  label: string;
  onPress: () => void;
}

export function Stepper({ back, on, children }: { back: Step; on: Step; children: ReactNode }) {
  return (
    <View style={styles.stepper}>
      <PosIconButton icon="chevron-left" {...back} />
      <View style={styles.value}>{children}</View>
      <PosIconButton icon="chevron-right" {...on} />
    </View>
  );
}

const styles = StyleSheet.create({
  stepper: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: spacing.md },
  value: { width: 144 },
});
