import { afterEach, beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readItem, readItems } from '../../../store/orders/work-order-item';
import { queuedGestures, queuedKinds } from '../gesture-fixtures';
import { readSheet, startPrinting } from '../kitchen/kitchen-fixtures';
import { setActiveTicketPrinter } from '../kitchen/ticket-printer';
import { doSetOrderItemModifiers } from './set-item-modifiers';

const BEER = { optionId: 'with-beer', productId: 'beer', name: 'Birra', unitPriceCents: 300, vatRateBasisPoints: 2200 };

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'dish', { name: 'Pizza', quantity: 2, status: 'fired' });
  addItem(db, 'order', 'old', { name: 'Olive', parentId: 'dish', quantity: 2, unitPriceCents: 100, status: 'fired' });
});
afterEach(() => setActiveTicketPrinter(null));

const liveModifiers = () =>
  readItems(db, 'order').filter((line) => line.parentId !== null && line.status !== 'deleted');

it('replaces the modifiers of a dish in the kitchen, and corrects its sheet', () => {
  const printed = startPrinting(db);
  const change = { itemId: 'dish', modifiers: [BEER], printCorrection: true, note: 'senza sale' };
  expect(doSetOrderItemModifiers(db, change)).toEqual({ sheets: 1, notice: null });
  expect(liveModifiers()).toMatchObject([{ name: 'Birra', quantity: 2, status: 'fired', vatRateBasisPoints: 1000 }]);
  expect(printed).toMatchObject([{ kind: 'correction', items: [{ note: 'senza sale' }] }]);
  expect(printed.map(readSheet)).toEqual([['2 Pizza + Birra']]);
  expect(queuedGestures(db, 'order')).toEqual([
    {
      kind: 'setOrderItemModifiers',
      id: 'dish',
      locationId: 'trattoria',
      modifierOptionIds: ['with-beer'],
      printCorrection: true,
      note: 'senza sale',
      printedByTerminal: true,
    },
  ]);
});

it('corrects no sheet of a dish that the kitchen has not seen', () => {
  startPrinting(db);
  addItem(db, 'order', 'dish', { status: 'new', note: 'stays' });
  const change = { itemId: 'dish', modifiers: [BEER], printCorrection: true };
  expect(doSetOrderItemModifiers(db, change).sheets).toBe(0);
  expect(liveModifiers()).toMatchObject([{ status: 'new' }]);
  expect(readItem(db, 'dish')?.note).toBe('stays');
  expect(queuedGestures(db, 'order')[0]).not.toHaveProperty('printedByTerminal');
});

it.each([
  { dish: 'priced by its options', vatRateBasisPoints: 0, taxedAt: 2200 },
  { dish: 'on the house', vatRateBasisPoints: 1000, taxedAt: 1000 },
])('taxes the modifiers of a dish $dish at $taxedAt', ({ vatRateBasisPoints, taxedAt }) => {
  addItem(db, 'order', 'dish', { unitPriceCents: 0, vatRateBasisPoints });
  doSetOrderItemModifiers(db, { itemId: 'dish', modifiers: [BEER], printCorrection: false });
  expect(liveModifiers()).toMatchObject([{ vatRateBasisPoints: taxedAt }]);
});

it('keeps the modifiers that a discount needs', () => {
  addItem(db, 'order', 'discount', { type: 'discount', unitPriceCents: -1800 });
  expect(() => doSetOrderItemModifiers(db, { itemId: 'dish', modifiers: [], printCorrection: false })).toThrow(
    'Modifier change would orphan the discount at VAT rate 10%',
  );
  expect(liveModifiers()).toHaveLength(1);
  expect(queuedKinds(db, 'order')).toEqual([]);
});
