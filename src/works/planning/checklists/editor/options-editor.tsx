import { StyleSheet } from 'react-native';
import { PosIconButton } from '../../../../ui/kit/controls/pos-icon-button';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { Row } from '../../../../ui/kit/layout/row';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { Field } from '../../form/field';
import { TextAction } from '../../form/text-action';
import { addOption, type ChecklistEditorField, type FieldChanges } from '../model/editor-state';

interface OptionsEditorProps {
  field: Pick<ChecklistEditorField, 'options' | 'newOption'>;
  onChange: (changes: FieldChanges) => void;
}

export function OptionsEditor({ field: { options, newOption }, onChange }: OptionsEditorProps) {
  const add = () => onChange({ options: addOption(options, newOption), newOption: '' });
  return (
    <Field label="Opzioni">
      {options.map((option, place) => (
        <Row key={`${place} ${option}`} center>
          <PosText style={styles.grow}>{option}</PosText>
          <PosIconButton
            icon="x"
            label={`Togli ${option}`}
            onPress={() => onChange({ options: options.filter((_other, index) => index !== place) })}
          />
        </Row>
      ))}
      <Row center>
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
      </Row>
    </Field>
  );
}

const styles = StyleSheet.create({
  grow: { flex: 1, minWidth: 0 },
});
