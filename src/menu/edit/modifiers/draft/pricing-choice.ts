import type { ModifierGroupDraft } from './modifier-group-draft';

/** Ingredients always add to the price. */
export type PricingChoice = 'add' | 'replace' | 'ingredient';

export const pricingChoiceOf = ({ kind, pricingMode }: ModifierGroupDraft): PricingChoice =>
  kind === 'ingredient' ? kind : pricingMode;

export function withPricingChoice(draft: ModifierGroupDraft, choice: PricingChoice): ModifierGroupDraft {
  if (choice === 'ingredient') return { ...draft, kind: choice, pricingMode: 'add' };
  // Only an ingredient can be taken or left out.
  const options = draft.options.map((option) => ({ ...option, role: null }));
  return { ...draft, kind: 'standard', pricingMode: choice, options };
}

/** A whole category or menu, and not only dishes. */
export const reachesWide = ({ attaches }: ModifierGroupDraft): boolean =>
  attaches.some(({ scope }) => scope !== 'product');

export const replaceDisabledReason = (draft: ModifierGroupDraft): string | null =>
  reachesWide(draft) ? 'Vale solo su singoli piatti: togli prima la categoria o il menu da «Dove vale»' : null;
