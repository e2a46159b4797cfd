import { PosText } from '../../../ui/kit/text/pos-text';
import { isIngredient } from '../ingredient';
import type { ModifierDraft } from '../modifier-draft';
import { visibleModifierGroups } from '../modifier-search';
import type { ModifierSession } from '../modifier-session';
import { IngredientGroupRow } from './ingredient-group-row';
import { OptionGroup } from './option-group';

interface ModifierGroupsProps {
  session: ModifierSession;
  draft: ModifierDraft;
  query: string;
  narrow: boolean;
}

export function ModifierGroups({ session, draft, query, narrow }: ModifierGroupsProps) {
  const { modifierGroups } = session.target.product;
  const visible = visibleModifierGroups(modifierGroups, query);
  if (visible.length === 0) {
    const reason =
      modifierGroups.length === 0
        ? 'Questo prodotto non ha modificatori a catalogo.'
        : 'Nessun modificatore con questo nome.';
    return <PosText tone="muted">{reason}</PosText>;
  }
  return visible.map(({ group, options }) =>
    isIngredient(group) ? (
      <IngredientGroupRow key={group.id} {...{ session, draft, group }} />
    ) : (
      <OptionGroup key={group.id} {...{ session, draft, group, options, narrow }} />
    ),
  );
}
