import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readOrder } from '../../../store/orders/work-order';
import { readItem } from '../../../store/orders/work-order-item';
import { forwarded, queuedGestures } from '../gesture-fixtures';
import { doUpdateItemQuantity } from './item-quantity';

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'dish', { quantity: 2, unitPriceCents: 1000 });
});

const quantityOf = (id: string) => readItem(db, id)?.quantity;

it("takes a dish's modifiers along, as many for each dish as before", () => {
  addItem(db, 'order', 'one each', { parentId: 'dish', quantity: 2 });
  addItem(db, 'order', 'two each', { parentId: 'dish', quantity: 4 });
  addItem(db, 'order', 'removed', { parentId: 'dish', quantity: 2, status: 'deleted' });
  doUpdateItemQuantity(db, 'dish', 3);
  expect(['dish', 'one each', 'two each', 'removed'].map(quantityOf)).toEqual([3, 3, 6, 2]);
  expect(queuedGestures(db, 'order')).toEqual([
    { kind: 'updateOrderItem', id: 'dish', locationId: 'trattoria', quantity: 3 },
  ]);
});

it.each([0, 1.5])('refuses a quantity of %s', (quantity) => {
  expect(() => doUpdateItemQuantity(db, 'dish', quantity)).toThrow(`Quantity ${quantity} is not a positive integer`);
});

it('changes the covers of the order with its cover line', () => {
  addItem(db, 'order', 'covers', { type: 'cover', quantity: 2 });
  doUpdateItemQuantity(db, 'covers', 5);
  expect([quantityOf('covers'), readOrder(db, 'order')?.people]).toEqual([5, 5]);
  expect(queuedGestures(db, 'order')).toMatchObject([{ kind: 'setOrderPeople', people: 5 }]);
});

it('keeps the dishes that a discount needs, but believes a handheld', () => {
  addItem(db, 'order', 'discount', { type: 'discount', unitPriceCents: -1500 });
  expect(() => doUpdateItemQuantity(db, 'dish', 1)).toThrow(
    'Quantity change would orphan the discount at VAT rate 10%',
  );
  expect(quantityOf('dish')).toBe(2);
  doUpdateItemQuantity(db, 'dish', 1, forwarded({ id: 'dish', quantity: 1 }));
  expect(quantityOf('dish')).toBe(1);
});
