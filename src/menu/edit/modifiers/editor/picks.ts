import type { ModifierTargetScope } from '../../../../api/schema-enums';
import { formatEuro } from '../../../../ui/kit/text/euro';
import { attachRefusal, excludeRefusal } from '../draft/draft-rules';
import { newOptionDraft, type ModifierGroupDraft } from '../draft/modifier-group-draft';
import type { ModifierSource, NamedItem, OptionProduct } from '../source/modifier-source';

/** What is being looked for: another option, a dish that goes without the group, or a place that gets it. */
export type Pick = 'option' | 'exclusion' | ModifierTargetScope;

interface PickRules {
  title: string;
  itemsOf(source: ModifierSource): readonly (NamedItem | OptionProduct)[];
  /** Why this one can't be taken. */
  refusal(draft: ModifierGroupDraft, id: string): string | null;
  take(draft: ModifierGroupDraft, id: string): ModifierGroupDraft;
}

const placeIn = (scope: ModifierTargetScope, title: string, itemsOf: PickRules['itemsOf']): PickRules => ({
  title,
  itemsOf,
  refusal: (draft, targetId) => attachRefusal(draft, { scope, targetId }),
  take: (draft, targetId) => ({ ...draft, attaches: [...draft.attaches, { scope, targetId }] }),
});

export const PICKS: Record<Pick, PickRules> = {
  option: {
    title: 'Aggiungi opzione',
    itemsOf: ({ products }) => products,
    refusal: ({ options }, id) => (options.some(({ productId }) => productId === id) ? 'Già nel gruppo' : null),
    take: (draft, id) => ({ ...draft, options: [...draft.options, newOptionDraft(draft.options, id)] }),
  },
  exclusion: {
    title: 'Escludi un piatto',
    itemsOf: ({ products }) => products,
    refusal: excludeRefusal,
    take: (draft, id) => ({ ...draft, exclusions: [...draft.exclusions, id] }),
  },
  product: placeIn('product', 'Scegli un piatto', ({ products }) => products),
  category: placeIn('category', 'Scegli una categoria', ({ categories }) => categories),
  menu: placeIn('menu', 'Scegli un menu', ({ menus }) => menus),
};

export interface PickRow {
  id: string;
  label: string;
  detail: string | null;
  refusal: string | null;
}

export function pickRows(pick: Pick, source: ModifierSource, draft: ModifierGroupDraft, search: string): PickRow[] {
  const { itemsOf, refusal } = PICKS[pick];
  const wanted = search.trim().toLowerCase();
  return itemsOf(source)
    .filter(({ name }) => name.toLowerCase().includes(wanted))
    .map((item) => ({
      id: item.id,
      label: item.name,
      // The price tells which of two namesakes becomes the option.
      detail:
        pick === 'option' && 'priceCents' in item && item.priceCents !== null ? formatEuro(item.priceCents) : null,
      refusal: refusal(draft, item.id),
    }));
}
