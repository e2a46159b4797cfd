import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readOrder } from '../../../store/orders/work-order';
import { readItems } from '../../../store/orders/work-order-item';
import type { ForwardedGesture } from '../gesture';
import { forwarded, queuedGestures, queuedKinds } from '../gesture-fixtures';
import { doMoveOrderFromCounter, doSetOrderPeople } from './table-and-covers';

const COVER = { productId: 'coperto', name: 'Coperto', unitPriceCents: 250, vatRatePercent: 10 };

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order', { tableId: null, people: 0 });
});

const coverQuantities = () => readItems(db, 'order').map((line) => `${line.status} ${line.quantity}`);

it('keeps the cover line and the covers of the order together', () => {
  addItem(db, 'order', 'old', { type: 'cover', status: 'deleted', quantity: 9 });
  doSetOrderPeople(db, { orderId: 'order', people: 4 });
  expect(coverQuantities()).toEqual(['deleted 9']);
  doSetOrderPeople(db, { orderId: 'order', people: 2, cover: COVER });
  expect(coverQuantities().sort()).toEqual(['deleted 9', 'new 2']);
  doSetOrderPeople(db, { orderId: 'order', people: 0, cover: COVER });
  expect(coverQuantities().sort()).toEqual(['deleted 9', 'new 0']);
  expect(readOrder(db, 'order')?.people).toBe(0);
  expect(queuedGestures(db, 'order').at(-1)).toEqual({
    kind: 'setOrderPeople',
    orderId: 'order',
    locationId: 'trattoria',
    people: 0,
  });
});

it('keeps the covers that a discount needs, but believes a handheld', () => {
  addItem(db, 'order', 'covers', { type: 'cover', quantity: 4, unitPriceCents: 250 });
  addItem(db, 'order', 'discount', { type: 'discount', unitPriceCents: -500 });
  const count = (people: number, from?: ForwardedGesture) => doSetOrderPeople(db, { orderId: 'order', people }, from);
  count(2);
  expect(() => count(1)).toThrow('Quantity change would orphan the discount at VAT rate 10%');
  expect(readOrder(db, 'order')?.people).toBe(2);
  count(1, forwarded({ orderId: 'order', people: 1 }));
  expect(readOrder(db, 'order')?.people).toBe(1);
});

it.each([-1, 1.5, Number.NaN])('refuses %s people', (people) => {
  expect(() => doSetOrderPeople(db, { orderId: 'order', people })).toThrow(
    `People ${people} is not a non-negative integer`,
  );
});

it.each([
  { people: 4, kinds: ['moveOrderToTable', 'setOrderPeople'] },
  { people: 0, kinds: ['moveOrderToTable'] },
])('seats an order of the counter with $people covers', ({ people, kinds }) => {
  doMoveOrderFromCounter(db, { orderId: 'order', tableId: 'table-7', people, cover: COVER });
  expect(readOrder(db, 'order')).toMatchObject({ tableId: 'table-7', people });
  expect(queuedKinds(db, 'order')).toEqual(kinds);
});

it('leaves an order at its new table when its covers are refused', () => {
  const seat = () => doMoveOrderFromCounter(db, { orderId: 'order', tableId: 'table-7', people: 1.5 });
  expect(seat).toThrow();
  expect(readOrder(db, 'order')?.tableId).toBe('table-7');
});
