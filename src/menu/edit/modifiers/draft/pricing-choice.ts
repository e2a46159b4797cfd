import type { ModifierOptionRole } from '../../../../api/schema-enums';
import type { ModifierGroupDraft, ModifierOptionDraft } from './modifier-group-draft';

/** Ingredients always add to the price. */
export type PricingChoice = 'add' | 'replace' | 'ingredient';

export const pricingChoiceOf = ({ kind, pricingMode }: ModifierGroupDraft): PricingChoice =>
  kind === 'ingredient' ? kind : pricingMode;

export function withPricingChoice(draft: ModifierGroupDraft, choice: PricingChoice): ModifierGroupDraft {
  if (choice === 'ingredient') return { ...draft, kind: choice, pricingMode: 'add' };
  return { ...draft, kind: 'standard', pricingMode: choice };
}

/** The office makes ingredients of which there can be more, too. An ordinary option can only be chosen. */
export const roleIn = (
  { kind }: Pick<ModifierGroupDraft, 'kind'>,
  { role }: ModifierOptionDraft,
): ModifierOptionRole | null => (kind === 'ingredient' ? (role ?? 'remove') : null);

/** A whole category or menu, and not only dishes. */
export const reachesWide = ({ attaches }: ModifierGroupDraft): boolean =>
  attaches.some(({ scope }) => scope !== 'product');

export const replaceDisabledReason = (draft: ModifierGroupDraft): string | null =>
  reachesWide(draft) ? 'Vale solo su singoli piatti: togli prima la categoria o il menu da «Dove vale»' : null;
