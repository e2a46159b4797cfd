import { StyleSheet, View } from 'react-native';
import { PosIconButton } from '../../../../ui/kit/controls/pos-icon-button';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';
import { Field } from '../../form/field';
import { TextAction } from '../../form/text-action';
import { addOption } from '../model/editor-state';
import type { ChecklistEditorField, FieldChanges } from '../model/editor-state';

interface OptionsEditorProps {
  field: Pick<ChecklistEditorField, 'options' | 'newOption'>;
  onChange: (changes: FieldChanges) => void;
}

export function OptionsEditor({ field: { options, newOption }, onChange }: OptionsEditorProps) {
  const add = () => onChange({ options: addOption(options, newOption), newOption: '' });
  return (
    <Field label="Opzioni">
      {options.map((option, place) => (
        <View key={`${place} ${option}`} style={styles.line}>
          <PosText style={styles.grow}>{option}</PosText>
          <PosIconButton
            icon="x"
            label={`Togli ${option}`}
            onPress={() => onChange({ options: options.filter((_other, index) => index !== place) })}
          />
        </View>
      ))}
      <View style={styles.line}>
        <PosTextInput
          accessibilityLabel="Nuova opzione"
          placeholder="Nuova opzione"
          returnKeyType="done"
          submitBehavior="submit"
          value={newOption}
          onChangeText={(text) => onChange({ newOption: text })}
          onSubmitEditing={add}
          style={styles.grow}
        />
        <TextAction label="+ Opzione" onPress={add} />
      </View>
    </Field>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  grow: { flex: 1, minWidth: 0 },
});
