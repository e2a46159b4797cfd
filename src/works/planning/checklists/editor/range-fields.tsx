import { StyleSheet, View } from 'react-native';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';
import { Field } from '../../form/field';
import type { ChecklistEditorField, FieldChanges } from '../model/editor-state';

const INPUTS = [
  { name: 'min', label: 'Minimo', keyboardType: 'decimal-pad' },
  { name: 'max', label: 'Massimo', keyboardType: 'decimal-pad' },
  { name: 'unit', label: 'Unità', placeholder: '°C' },
] as const;

interface RangeFieldsProps {
  field: ChecklistEditorField;
  onChange: (changes: FieldChanges) => void;
}

export function RangeFields({ field, onChange }: RangeFieldsProps) {
  return (
    <View style={styles.range}>
      <View style={styles.inputs}>
        {INPUTS.map(({ name, label, ...input }) => (
          <View key={name} style={styles.input}>
            <Field label={label}>
              <PosTextInput
                accessibilityLabel={label}
                {...input}
                value={field[name]}
                onChangeText={(text) => onChange({ [name]: text })}
              />
            </Field>
          </View>
        ))}
      </View>
      <PosText variant="caption" tone="muted">
        Fuori intervallo: la risposta si segna in rosso e avvisa i responsabili. Non blocca la chiusura.
      </PosText>
    </View>
  );
}

const styles = StyleSheet.create({
  range: { gap: spacing.xs },
  inputs: { flexDirection: 'row', gap: spacing.sm },
  input: { flex: 1, minWidth: 0 },
});
