import { expect, it } from 'vitest';
import type { CatalogModifierGroup, CatalogProduct } from '../store/catalogue/records';
import { isPricedByItsOption, productPick } from './product-pick';
import { productCell, tileLabel } from './tiles/product-cell';

const product = (given: Partial<CatalogProduct>): CatalogProduct => ({
  id: 'p',
  name: 'Spaghetti alle vongole',
  internalName: null,
  slug: 'p',
  plu: null,
  type: 'standard',
  priceCents: null,
  vatRatePercent: null,
  askPrice: null,
  askName: false,
  color: null,
  placements: [],
  modifierGroups: [],
  ...given,
});
const group = (minSelect: number, pricingMode: CatalogModifierGroup['pricingMode']): CatalogModifierGroup => ({
  id: 'g',
  name: 'Misura',
  kind: 'standard',
  minSelect,
  maxSelect: 1,
  pricingMode,
  options: [],
});

const LIST = { priceCents: 1400, vatRatePercent: 22 };
const PRICED = { unitPriceCents: 1400, vatRateBasisPoints: 2200, modifiers: null };
const ASK = { askPrice: { vatRatePercent: 10 } };
const OFF = { kind: 'off', reason: 'no_price_for_channel' };
const NOT_SOLD = 'Questo prodotto non ha un prezzo per la sala.';

it.each([
  { sold: 'at its price', given: LIST, pick: { kind: 'add', ...PRICED }, caption: '€ 14,00' },
  {
    sold: 'under a typed name',
    given: { ...LIST, askName: true },
    pick: { kind: 'askName', ...PRICED },
    caption: '€ 14,00',
  },
  {
    sold: 'at a typed price, whatever the list says',
    given: { ...LIST, ...ASK, askName: true },
    pick: { kind: 'askPrice', asksName: true, vatRateBasisPoints: 1000, modifiers: null },
    caption: 'prezzo in cassa',
  },
  { sold: 'on another channel only', given: {}, pick: OFF, caption: null, reason: NOT_SOLD },
  { sold: 'without a VAT rate', given: { priceCents: 1400 }, pick: OFF, caption: null, reason: NOT_SOLD },
  {
    sold: 'at the price of a choice',
    given: { modifierGroups: [group(1, 'add'), group(1, 'replace')] },
    pick: { kind: 'add', unitPriceCents: 0, vatRateBasisPoints: 0, modifiers: { pricedByOptions: true } },
    caption: '€ 0,00',
  },
  {
    sold: 'at the price of a choice that nobody has to make',
    given: { modifierGroups: [group(0, 'replace'), group(1, 'add')] },
    pick: OFF,
    caption: null,
    reason: NOT_SOLD,
  },
  {
    sold: 'with a choice on top',
    given: { ...LIST, modifierGroups: [group(1, 'add')] },
    pick: { kind: 'add', ...PRICED, modifiers: { pricedByOptions: false } },
    caption: '€ 14,00',
  },
])('a tap on a product sold $sold', ({ given, pick, caption, reason }) => {
  expect(productPick(product(given))).toEqual(pick);
  expect(productCell(product(given), 'dine_in', () => {})).toMatchObject({ caption, ...(reason && { reason }) });
  const { reason: away } = productCell(product(given), 'takeaway', () => {});
  expect(away).toBe(reason?.replace('la sala', 'l’asporto'));
});

it('knows a product that takes no typed price', () => {
  const modifierGroups = [group(0, 'replace')];
  expect(isPricedByItsOption(product({ modifierGroups }))).toBe(true);
  expect(isPricedByItsOption(product({ modifierGroups, ...ASK }))).toBe(false);
  expect(isPricedByItsOption(product({ modifierGroups, ...LIST }))).toBe(false);
  expect(isPricedByItsOption(product({ modifierGroups: [group(1, 'replace')], ...LIST }))).toBe(true);
});

it('writes the short name on a tile when there is one', () => {
  expect(tileLabel(product({ internalName: 'Vongole' }))).toBe('Vongole');
  expect(tileLabel(product({ internalName: '  ' }))).toBe('Spaghetti alle vongole');
});
