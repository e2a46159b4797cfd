import { StyleSheet } from 'react-native';
import type { CatalogModifierGroup } from '../../../store/catalogue/records';
import { Row } from '../../../ui/kit/layout/row';
import { PosText } from '../../../ui/kit/text/pos-text';
import { ingredientLevel, ingredientPriceCents, ingredientShapeOf, leftOutText } from '../ingredient';
import type { ModifierDraft } from '../modifier-draft';
import type { ModifierSession } from '../modifier-session';
import { ChoiceTile, OptionPrice } from './choice-tile';
import { StepButton, StepCount } from './option-steps';

interface IngredientGroupRowProps {
  session: ModifierSession;
  draft: ModifierDraft;
  group: CatalogModifierGroup;
}

/** One ingredient of the dish: without it, as it comes, or more of it. */
export function IngredientGroupRow({ session, draft, group }: IngredientGroupRowProps) {
  const shape = ingredientShapeOf(group);
  const level = ingredientLevel(draft, group);
  const { name } = group;
  if (shape.kind === 'none') return null;
  if (shape.kind === 'toggle') {
    const isLeftOut = level < 0;
    return (
      <ChoiceTile
        narrow
        name={leftOutText(shape.remove.name, name)}
        priceCents={shape.remove.priceCents}
        chosen={isLeftOut}
        disabledReason={isLeftOut ? undefined : session.lowerReason(group)}
        onPress={() => (isLeftOut ? session.raise(group) : session.lower(group))}
      />
    );
  }

  const canLower = level > 0 || (level === 0 && shape.remove !== undefined);
  return (
    <Row center>
      <PosText weight={level === 0 ? 'regular' : 'medium'} style={styles.name}>
        {name}
      </PosText>
      <OptionPrice cents={ingredientPriceCents(draft, group)} />
      {canLower && (
        <StepButton
          label={level > 0 ? `Una unità in meno di ${name}` : `Senza ${name}`}
          icon="minus"
          disabledReason={session.lowerReason(group)}
          onPress={() => session.lower(group)}
        />
      )}
      <StepCount>{level < 0 ? 'Senza' : level > 0 ? `+${level}` : ''}</StepCount>
      <StepButton
        label={level < 0 ? `${name} normale` : `Un'unità in più di ${name}`}
        icon="plus"
        disabledReason={session.raiseReason(group)}
        onPress={() => session.raise(group)}
      />
    </Row>
  );
}

const styles = StyleSheet.create({
  name: { flex: 1 },
});
