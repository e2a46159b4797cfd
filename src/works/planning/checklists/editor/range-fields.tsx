import { StyleSheet, View } from 'react-native';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { Row } from '../../../../ui/kit/layout/row';
import { Stack } from '../../../../ui/kit/layout/stack';
import { PosText } from '../../../../ui/kit/text/pos-text';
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
    <Stack gap="xs">
      <Row>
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
      </Row>
      <PosText variant="caption" tone="muted">
        Fuori intervallo: la risposta si segna in rosso e avvisa i responsabili. Non blocca la chiusura.
      </PosText>
    </Stack>
  );
}

const styles = StyleSheet.create({
  input: { flex: 1, minWidth: 0 },
});
