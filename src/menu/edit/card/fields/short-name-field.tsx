import { StyleSheet } from 'react-native';
import { INTERNAL_NAME_MAX } from '../../../../domain/catalogue/internal-name';
import { CheckRow } from '../../../../ui/kit/controls/check-row';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { Field } from '../../../../ui/kit/forms/field';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors } from '../../../../ui/kit/theme';
import type { ItemFields } from '../item-fields';

type ShortName = Pick<ItemFields, 'autoShortName' | 'shortName'>;

interface ShortNameFieldProps extends ShortName {
  name: string;
  onChange(change: Partial<ShortName>): void;
}

/** What the tile and the kitchen call the product. */
export function ShortNameField({ autoShortName, shortName, name, onChange }: ShortNameFieldProps) {
  const shown = autoShortName ? '' : shortName;
  return (
    <Field
      label="Nome breve"
      tone="muted"
      aside={
        <PosText variant="caption" tone="muted">
          {`${shown.length}/${INTERNAL_NAME_MAX}`}
        </PosText>
      }
    >
      <PosTextInput
        accessibilityLabel="Nome breve"
        placeholder={autoShortName ? 'Il nome intero, su una riga' : name.trim() || 'Nome sulla piastrella'}
        maxLength={INTERNAL_NAME_MAX}
        editable={!autoShortName}
        value={shown}
        onChangeText={(text) => onChange({ autoShortName, shortName: text })}
        style={autoShortName && styles.off}
      />
      <CheckRow
        label="Prendilo dal nome"
        on={autoShortName}
        onPress={() => onChange({ autoShortName: !autoShortName, shortName: '' })}
      />
    </Field>
  );
}

const styles = StyleSheet.create({
  off: { backgroundColor: colors.surfaceSoft },
});
