import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readOrder } from '../../../store/orders/work-order';
import { readItems } from '../../../store/orders/work-order-item';
import { queuedGestures, queuedKinds } from '../gesture-fixtures';
import { doRemoveOrderItem } from './remove-item';

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'dish', { unitPriceCents: 1000 });
  addItem(db, 'order', 'modifier', { parentId: 'dish', unitPriceCents: 100 });
});

const liveIds = () =>
  readItems(db, 'order')
    .filter((line) => line.status !== 'deleted')
    .map((line) => line.id);

const remove = (itemId: string) => doRemoveOrderItem(db, { orderId: 'order', itemId });

it('removes a dish with its modifiers, once', () => {
  remove('dish');
  expect(liveIds()).toEqual([]);
  expect(queuedGestures(db, 'order')).toEqual([{ kind: 'removeOrderItem', id: 'dish', locationId: 'trattoria' }]);
  expect(() => remove('dish')).toThrow('Item dish is already deleted in order order');
  expect(() => remove('elsewhere')).toThrow('Item elsewhere is not in order order');
});

it('keeps what a discount needs until the discount is gone', () => {
  addItem(db, 'order', 'wine', { unitPriceCents: 2000, vatRateBasisPoints: 2200 });
  addItem(db, 'order', 'discount', { type: 'discount', unitPriceCents: -100 });
  addItem(db, 'order', 'wine discount', { type: 'discount', unitPriceCents: -100, vatRateBasisPoints: 2200 });
  expect(() => remove('dish')).toThrow('Removing item would orphan the discount at VAT rate 10%');
  expect(queuedKinds(db, 'order')).toEqual([]);
  remove('discount');
  remove('dish');
  expect(liveIds()).toEqual(['wine', 'wine discount']);
});

it('keeps the cover line when nobody is left to cover', () => {
  addItem(db, 'order', 'covers', { type: 'cover', quantity: 2 });
  remove('covers');
  expect(liveIds()).toContain('covers');
  expect(readOrder(db, 'order')?.people).toBe(0);
  expect(queuedGestures(db, 'order')).toMatchObject([{ kind: 'setOrderPeople', people: 0 }]);
});
