import { describe, expect, it } from 'vitest';
import type { CatalogModifierGroup, CatalogProduct } from '../../store/catalogue/records';
import { entryOf } from '../../sync/gestures/lines/chosen-modifiers';
import { draftRows, ingredientMetaByOptionId } from './draft-rows';
import { isIngredient } from './ingredient';
import { group, ingredient, option } from './modifier-fixtures';
import { groupCaption } from './modifier-limits';
import { ModifierSession } from './modifier-session';
import type { ModifierTarget } from './modifier-target';

const BELOW_ZERO = 'con questa scelta il piatto andrebbe sotto zero';

const dish = (modifierGroups: CatalogModifierGroup[], unitPriceCents = 500) => ({
  product: { modifierGroups } as CatalogProduct,
  lineName: 'Margherita',
  orderId: 'order',
  unitPriceCents,
});
const newDish = (modifierGroups: CatalogModifierGroup[], keyedCents: number | null = null) =>
  new ModifierSession({
    mode: 'new',
    ...dish(modifierGroups),
    vatRateBasisPoints: 1000,
    line: { quantity: 1, unitPriceCents: keyedCents },
  });
const stored = (
  modifierGroups: CatalogModifierGroup[],
  given: Partial<Extract<ModifierTarget, { mode: 'existing' }>> = {},
) =>
  new ModifierSession({
    mode: 'existing',
    ...dish(modifierGroups),
    itemId: 'line',
    note: null,
    isInKitchen: () => false,
    current: [],
    ...given,
  });
const names = (session: ModifierSession) => session.get().draft.map(({ name }) => name);

it('counts every tap, until the group is full', () => {
  const [ham, olives] = [option('Prosciutto', 200), option('Olive', 100)];
  const extras = group('Aggiunte', [ham, olives], { maxSelect: 3 });
  const session = newDish([extras]);
  for (const tapped of [ham, olives, ham, olives]) session.add(extras, tapped);
  expect(names(session)).toEqual(['Prosciutto', 'Olive', 'Prosciutto']);
  expect(session.addReason(extras, olives)).toBe('«Aggiunte» accetta al massimo 3 voci');
  expect(session.totalCents(2)).toBe(2000);
  session.take(ham);
  expect(names(session)).toEqual(['Prosciutto', 'Olive']);
  expect(session.addReason(extras, olives)).toBeUndefined();
});

it('replaces a single choice, and never takes a dish below zero', () => {
  const [rare, done, cheap] = [option('Al sangue'), option('Ben cotta', 50), option('Mezza porzione', -600)];
  const cooking = group('Cottura', [rare, done, cheap], { minSelect: 1, maxSelect: 1 });
  const session = newDish([cooking]);
  expect(session.saveReason(true)).toBe('scegli una voce in «Cottura»');
  for (const tapped of [rare, done, done, cheap]) session.choose(cooking, tapped);
  expect(names(session)).toEqual(['Ben cotta']);
  expect(session.chooseReason(cooking, cheap)).toBe(BELOW_ZERO);
  expect(session.saveReason(true)).toBeUndefined();
  expect(session.saveReason(false)).toBe('non hai il permesso di scrivere su questo ordine');
});

it('lets a dish that stands below zero only rise', () => {
  const [off, more, back] = [option('Sconto', -800), option('Ancora', -1), option('Extra', 100)];
  const extras = group('Aggiunte', [off, more, back]);
  const session = stored([extras], { current: [entryOf(off)] });
  expect(session.addReason(extras, more)).toBe(BELOW_ZERO);
  session.add(extras, back);
  expect(session.saveReason(true)).toBeUndefined();
});

it('charges the price that was typed before the tap', () => {
  const [half, extra] = [option('Mezza porzione', -300), option('Extra', 100)];
  const extras = group('Aggiunte', [half, extra]);
  const cheaper = newDish([extras], 200);
  cheaper.add(extras, extra);
  expect(cheaper.totalCents(1)).toBe(300);
  expect(newDish([extras], 200).addReason(extras, half)).toBe(BELOW_ZERO);
  expect(newDish([group('Tutto', [option('Gratis', -600)])], 900).addReason(extras, option('Gratis', -600))).toBe(
    BELOW_ZERO,
  );
});

describe('an ingredient', () => {
  const [more, without] = [option('Doppia', 150, 'add'), option('Niente', 0, 'remove')];
  const labels = (session: ModifierSession, groups: CatalogModifierGroup[]) =>
    draftRows(session.get().draft, ingredientMetaByOptionId(groups)).map(
      ({ label, priceCents }) => `${label} ${priceCents}`,
    );

  it('goes from none of it over the dish as it comes to ever more', () => {
    const onion = ingredient('Cipolla', [more, without]);
    const session = newDish([onion]);
    const steps = [session.lower, session.lower, session.raise, session.raise, session.raise, session.lower];
    const seen = steps.map((step) => {
      step.call(session, onion);
      return labels(session, [onion]).join();
    });
    expect(seen).toEqual(['Senza Cipolla 0', 'Senza Cipolla 0', '', 'Cipolla 150', '2× Cipolla 300', 'Cipolla 150']);
  });

  it('is called by what is left out, and like any other group where that is said twice or of several things', () => {
    const nuts = { ...ingredient('Allergie', [option('Senza noci', 0, 'remove')]), minSelect: 1 };
    const session = newDish([nuts]);
    session.lower(nuts);
    expect(labels(session, [nuts])).toEqual(['Senza noci 0']);
    expect(session.saveReason(true)).toBeUndefined();
    expect([nuts, { ...nuts, minSelect: 2 }].map(isIngredient)).toEqual([true, false]);
    const mixed = group('Salumi', [option('Doppio speck', 0, 'add'), option('Senza lardo', 0, 'remove')]);
    expect(isIngredient({ ...mixed, kind: 'ingredient' })).toBe(false);
  });

  it('always has a way back to the dish as it comes', () => {
    const onion = ingredient('Cipolla', [more, without], 1);
    const session = newDish([onion]);
    session.lower(onion);
    expect(session.raiseReason(onion)).toBeUndefined();
    session.raise(onion);
    session.raise(onion);
    expect(session.raiseReason(onion)).toBe('«Cipolla» accetta una sola voce');
    session.lower(onion);
    expect(session.get().draft).toEqual([]);
  });
});

it.each([
  { printCorrection: true, note: 'senza glutine' },
  { printCorrection: false, note: 'ben cotta' },
])('the line keeps the note that the kitchen has read (correction: $printCorrection)', ({ printCorrection, note }) => {
  const session = stored([], { isInKitchen: () => true, note: 'ben cotta' });
  session.write(' senza glutine ');
  expect(session.choice(printCorrection)).toEqual({ modifiers: [], note, printCorrection });
});

it('goes on with what a piece was given before it was split off', () => {
  const extra = option('Extra', 100);
  const session = stored([group('Aggiunte', [extra])], { carry: { draft: [entryOf(extra)], note: 'calda ' } });
  expect(session.choice(null)).toMatchObject({ modifiers: [{ optionId: 'Extra' }], note: 'calda' });
});

it.each([
  [0, null, 'senza limite'],
  [2, null, 'almeno 2'],
  [0, 1, 'facoltativo'],
  [0, 3, 'fino a 3'],
  [1, 1, 'scegli 1'],
  [3, 3, 'scegli 3'],
  [1, 3, 'da 1 a 3'],
])('a group that takes from %s to %s options reads "%3$s"', (minSelect, maxSelect, caption) => {
  expect(groupCaption({ minSelect, maxSelect })).toBe(caption);
});
