import { StyleSheet, View } from 'react-native';
import { Tile } from '../../../../ui/kit/controls/tile';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';
import { Field } from '../../card/fields/field';
import { pricingChoiceOf, replaceDisabledReason, withPricingChoice, type PricingChoice } from '../draft/pricing-choice';
import type { FieldProps } from './field-props';

const LABELS: Record<PricingChoice, string> = {
  add: 'Si aggiunge al prezzo',
  replace: 'Sostituisce il prezzo',
  ingredient: 'Ingredienti «senza»',
};

export function PricingField({ draft, offReason, change }: FieldProps) {
  const chosen = pricingChoiceOf(draft);
  const cannotReplace = replaceDisabledReason(draft);
  return (
    <Field caption="Prezzo">
      <View style={styles.tiles}>
        {(Object.keys(LABELS) as PricingChoice[]).map((choice) => (
          <Tile
            key={choice}
            tone={choice === chosen ? 'primary' : 'neutral'}
            selected={choice === chosen}
            disabledReason={offReason ?? (choice === 'replace' ? cannotReplace : null)}
            reasonHidden
            onPress={() => change((before) => withPricingChoice(before, choice))}
          >
            <PosText>{LABELS[choice]}</PosText>
          </Tile>
        ))}
      </View>
      {offReason === undefined && cannotReplace !== null && (
        <PosText variant="caption" tone="muted">{`«${LABELS.replace}»: ${cannotReplace}`}</PosText>
      )}
    </Field>
  );
}

const styles = StyleSheet.create({ tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm } });
