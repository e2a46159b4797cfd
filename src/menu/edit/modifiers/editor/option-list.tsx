import { StyleSheet, View } from 'react-native';
import type { ModifierOptionRole } from '../../../../api/schema-enums';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../../../ui/kit/controls/pos-icon-button';
import { Field } from '../../../../ui/kit/forms/field';
import { MIN_TARGET_DP } from '../../../../ui/kit/sizes';
import { formatEuro } from '../../../../ui/kit/text/euro';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../../ui/kit/theme';
import { pricingChoiceOf, roleIn } from '../draft/pricing-choice';
import type { ReachNames } from '../draft/group-summary';
import type { FieldProps } from './field-props';

const ROLES: Record<ModifierOptionRole, string> = { add: ' (con)', remove: ' (senza)' };

interface OptionListProps extends FieldProps {
  online: boolean;
  names: ReachNames;
  priceOf(productId: string): number | null;
  onAdd(): void;
}

export function OptionList({ draft, online, offReason, change, names, priceOf, onAdd }: OptionListProps) {
  const choice = pricingChoiceOf(draft);
  const priceText = (productId: string) => {
    const cents = priceOf(productId);
    if (cents === null) return 'senza prezzo';
    return choice === 'replace' ? formatEuro(cents) : `+ ${formatEuro(cents)}`;
  };
  return (
    <Field label={choice === 'ingredient' ? 'INGREDIENTI' : 'OPZIONI'} tone="muted">
      <View style={styles.list}>
        {draft.options.map((option) => {
          const { id, productId } = option;
          const role = roleIn(draft, option);
          const name = names.product(productId);
          return (
            <View key={id ?? `new ${productId}`} style={styles.row}>
              <PosText style={styles.name}>{name + (role ? ROLES[role] : '')}</PosText>
              {/* Nobody pays for what is left out. */}
              {role !== 'remove' && <PosText tone="muted">{priceText(productId)}</PosText>}
              {online && (
                <PosIconButton
                  icon="x"
                  label={`Togli ${name}`}
                  onPress={() =>
                    change((before) => ({ ...before, options: before.options.filter((other) => other !== option) }))
                  }
                />
              )}
            </View>
          );
        })}
        <PosButton
          label="Aggiungi opzione"
          leadingIcon="plus"
          variant="outlined"
          color="neutral"
          disabledReason={offReason}
          reasonHidden
          onPress={onAdd}
          style={styles.add}
        />
      </View>
    </Field>
  );
}

const styles = StyleSheet.create({
  list: { borderWidth: stroke.thin, borderColor: colors.border, borderRadius: shape.card },
  row: {
    minHeight: MIN_TARGET_DP,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingLeft: spacing.md,
    borderBottomWidth: stroke.thin,
    borderBottomColor: colors.hairline,
  },
  name: { flex: 1 },
  add: { margin: spacing.sm },
});
