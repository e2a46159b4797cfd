import { StyleSheet } from 'react-native';
import { INTERNAL_NAME_MAX } from '../../../../domain/catalogue/internal-name';
import { PosPressable } from '../../../../ui/kit/controls/pos-pressable';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { Field } from '../../../../ui/kit/forms/field';
import { MIN_TARGET_DP } from '../../../../ui/kit/sizes';
import { PosIcon } from '../../../../ui/kit/text/pos-icon';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, spacing } from '../../../../ui/kit/theme';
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
      <PosPressable
        accessibilityRole="checkbox"
        accessibilityLabel="Prendilo dal nome"
        accessibilityState={{ checked: autoShortName }}
        onPress={() => onChange({ autoShortName: !autoShortName, shortName: '' })}
        style={styles.check}
      >
        <PosIcon
          name={autoShortName ? 'square-check' : 'square'}
          tone={autoShortName ? 'primary' : 'muted'}
          size="title"
        />
        <PosText>Prendilo dal nome</PosText>
      </PosPressable>
    </Field>
  );
}

const styles = StyleSheet.create({
  off: { backgroundColor: colors.surfaceSoft },
  check: { minHeight: MIN_TARGET_DP, flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
});
