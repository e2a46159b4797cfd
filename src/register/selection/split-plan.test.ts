import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import type { CatalogProduct } from '../../store/catalogue/records';
import { splitPlan } from './split-plan';

const LEMON = { id: 'with lemon', productId: 'lemon', name: 'Limone', priceCents: 50, vatRatePercent: 10, role: null };
const ICE = { ...LEMON, id: 'with ice', productId: null, name: 'Ghiaccio' };
const PRODUCT = {
  id: 'tea',
  name: 'Tè',
  priceCents: 300,
  vatRatePercent: 10,
  askPrice: null,
  askName: false,
  modifierGroups: [{ minSelect: 0, options: [LEMON, ICE] }],
} as Partial<CatalogProduct> as CatalogProduct;

function planOf(line: Partial<WorkOrderItem>, product: Partial<CatalogProduct>, modifier?: Partial<WorkOrderItem>) {
  const db = newTillDb();
  addOrder(db, 'order');
  const dish = addItem(db, 'order', 'dish', { name: 'Tè verde', unitPriceCents: 300, quantity: 2, ...line });
  if (modifier) addItem(db, 'order', 'modifier', { parentId: 'dish', productId: 'lemon', ...modifier });
  return splitPlan(dish, readItems(db, 'order'), { ...PRODUCT, ...product });
}

it.each([
  { line: 'plain', facts: {}, product: {}, plan: { gesture: { name: 'Tè', till: undefined }, priceCents: null } },
  { line: 'repriced', facts: { unitPriceCents: 250 }, product: {}, plan: { priceCents: 250 } },
  {
    line: 'named at the till',
    facts: { note: 'tiepido' },
    product: { askName: true },
    plan: { gesture: { name: 'Tè verde', till: { price: false, vatRate: false, name: true } }, note: 'tiepido' },
  },
  {
    line: 'priced and taxed at the till',
    facts: { unitPriceCents: 700, vatRateBasisPoints: 2200, note: '' },
    product: { priceCents: null, askPrice: { vatRatePercent: 10 } },
    plan: {
      gesture: { unitPriceCents: 700, vatRateBasisPoints: 2200, till: { price: true, vatRate: true, name: false } },
      priceCents: null,
      note: null,
    },
  },
])('a piece of a line that is $line stays what it was', ({ facts, product, plan }) => {
  expect(planOf(facts, product)).toMatchObject(plan);
});

it('a piece takes its share of the modifiers along, unless the product has lost one', () => {
  const modifiers = planOf({}, {}, { unitPriceCents: 50, quantity: 4 })?.gesture.modifiers;
  expect(modifiers?.map(({ optionId }) => optionId)).toEqual(['with lemon', 'with lemon']);
  const noProduct = planOf({}, {}, { productId: null, name: 'Ghiaccio', quantity: 2 })?.gesture.modifiers;
  expect(noProduct?.map(({ optionId }) => optionId)).toEqual(['with ice']);
  expect(planOf({}, {}, { productId: 'honey' })).toBeNull();
  expect(planOf({}, { priceCents: null })).toBeNull();
});
