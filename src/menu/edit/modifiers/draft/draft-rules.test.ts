import { expect, it } from 'vitest';
import { attachRefusal, draftRule, draftRuleText, excludeRefusal } from './draft-rules';
import { modifierGroupSummary } from './group-summary';
import { emptyGroupDraft, type ModifierAttach, type ModifierGroupDraft } from './modifier-group-draft';

const at = (scope: ModifierAttach['scope'], targetId: string): ModifierAttach => ({ scope, targetId });
const PIZZE = at('category', 'Pizze');
const GOOD: ModifierGroupDraft = { ...emptyGroupDraft(0), name: 'Aggiunte', attaches: [PIZZE] };
const option = (productId: string) => ({ id: productId, productId, role: null, sortOrder: 0 });

it.each<[Partial<ModifierGroupDraft>, string | null]>([
  [{}, null],
  [{ name: ' ', maxSelect: 0 }, 'Scrivi il nome del gruppo'],
  [{ maxSelect: 0 }, 'Il massimo è almeno 1, o senza limite'],
  [{ minSelect: 2 }, 'Il minimo non può superare il massimo'],
  [{ minSelect: 2, maxSelect: null, options: [option('a')] }, null],
  [{ minSelect: 1, id: 'saved' }, 'Con un minimo serve almeno un’opzione: aggiungila, o porta il minimo a zero'],
  [{ attaches: [] }, 'Scegli dove vale: un piatto, una categoria o un menu'],
  [{ attaches: [], id: 'saved' }, null],
  [{ pricingMode: 'replace' }, 'Un gruppo che sostituisce il prezzo vale solo su singoli piatti'],
  [{ pricingMode: 'replace', attaches: [at('product', 'birra')] }, null],
])('judges a group with %o', (changes, text) => {
  const rule = draftRule({ ...GOOD, ...changes }, false);
  expect(rule && draftRuleText(rule)).toBe(text);
  if (rule === 'replace_scope_product_only') expect(draftRule({ ...GOOD, ...changes }, true)).toBeNull();
});

it('offers only places that can be', () => {
  const draft = { ...GOOD, attaches: [PIZZE, at('product', 'calzone')], exclusions: ['marinara'] };
  expect(['marinara', 'calzone', 'diavola'].map((id) => excludeRefusal(draft, id))).toEqual([
    'Già escluso',
    'Il piatto è legato direttamente: toglilo da lì',
    null,
  ]);
  expect(excludeRefusal({ ...GOOD, attaches: [] }, '')).toBe('Prima scegli una categoria o un menu da cui escluderlo');
  expect([PIZZE, at('product', 'marinara'), at('menu', '')].map((place) => attachRefusal(draft, place))).toEqual([
    'Già aggiunto',
    'Il piatto è escluso: togli prima l’esclusione',
    null,
  ]);
  expect(attachRefusal({ ...GOOD, pricingMode: 'replace' }, at('menu', ''))).toMatch(/vale solo su singoli piatti/);
});

it.each<[Partial<ModifierGroupDraft>, string]>([
  [
    { options: [option('a'), option('b')], attaches: [at('menu', 'Pranzo'), PIZZE], exclusions: ['Marinara'] },
    '2 opzioni · categoria Pizze, menu Pranzo, tranne Marinara',
  ],
  [
    {
      options: [option('a')],
      pricingMode: 'replace',
      attaches: ['A', 'B', 'C', 'D', 'E'].map((id) => at('product', id)),
    },
    '1 opzione · sostituisce il prezzo · A, B, C, +2',
  ],
  [{ kind: 'ingredient', attaches: [], exclusions: ['Marinara'] }, '0 ingredienti · non vale da nessuna parte'],
])('sums a group up: %o', (changes, text) => {
  const name = (id: string) => id;
  expect(modifierGroupSummary({ ...GOOD, ...changes }, { product: name, category: name, menu: name })).toBe(text);
});
