import { Tile } from '../../../../ui/kit/controls/tile';
import { Field } from '../../../../ui/kit/forms/field';
import { Row } from '../../../../ui/kit/layout/row';
import { PosText } from '../../../../ui/kit/text/pos-text';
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
    <Field label="Prezzo" tone="muted">
      <Row wrap>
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
      </Row>
      {offReason === undefined && cannotReplace !== null && (
        <PosText variant="caption" tone="muted">{`«${LABELS.replace}»: ${cannotReplace}`}</PosText>
      )}
    </Field>
  );
}
