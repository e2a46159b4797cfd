import { attachKey, type ModifierAttach, type ModifierGroupDraft } from './modifier-group-draft';
import { pricingChoiceOf, reachesWide } from './pricing-choice';

const ONLY_SINGLE_DISHES = 'Un gruppo che sostituisce il prezzo vale solo su singoli piatti';

const RULE_TEXTS = {
  name_required: 'Scrivi il nome del gruppo',
  max_select_too_low: 'Il massimo è almeno 1, o senza limite',
  invalid_select_range: 'Il minimo non può superare il massimo',
  options_required: 'Con un minimo serve almeno un’opzione: aggiungila, o porta il minimo a zero',
  target_required: 'Scegli dove vale: un piatto, una categoria o un menu',
  replace_scope_product_only: ONLY_SINGLE_DISHES,
};

export type DraftRule = keyof typeof RULE_TEXTS;

export const draftRuleText = (rule: DraftRule): string => RULE_TEXTS[rule];

/** Why the group can't be saved as it is. One that the office has made to replace prices everywhere may go on so. */
export function draftRule(draft: ModifierGroupDraft, wasReplacing: boolean): DraftRule | null {
  const { id, name, minSelect, maxSelect, options, attaches, pricingMode } = draft;
  if (!name.trim()) return 'name_required';
  if (maxSelect !== null && maxSelect < 1) return 'max_select_too_low';
  if (maxSelect !== null && minSelect > maxSelect) return 'invalid_select_range';
  // No dish that has the group could be sold; one option is enough, for it can be chosen more than once.
  if (minSelect > 0 && options.length === 0) return 'options_required';
  if (id === null && attaches.length === 0) return 'target_required';
  if (pricingMode === 'replace' && reachesWide(draft) && !wasReplacing) return 'replace_scope_product_only';
  return null;
}

const isAttached = ({ attaches }: ModifierGroupDraft, wanted: ModifierAttach) =>
  attaches.some((attach) => attachKey(attach) === attachKey(wanted));

export function excludeRefusal(draft: ModifierGroupDraft, productId: string): string | null {
  if (draft.exclusions.includes(productId)) return 'Già escluso';
  if (isAttached(draft, { scope: 'product', targetId: productId })) {
    return 'Il piatto è legato direttamente: toglilo da lì';
  }
  return reachesWide(draft) ? null : 'Prima scegli una categoria o un menu da cui escluderlo';
}

export function attachRefusal(draft: ModifierGroupDraft, attach: ModifierAttach): string | null {
  if (isAttached(draft, attach)) return 'Già aggiunto';
  if (attach.scope !== 'product') return pricingChoiceOf(draft) === 'replace' ? ONLY_SINGLE_DISHES : null;
  return draft.exclusions.includes(attach.targetId) ? 'Il piatto è escluso: togli prima l’esclusione' : null;
}
