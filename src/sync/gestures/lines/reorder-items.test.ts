import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readItems } from '../../../store/orders/work-order-item';
import { queuedGestures, queuedKinds } from '../gesture-fixtures';
import { doReorderOrderItems } from './reorder-items';

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'covers', { type: 'cover', sortIndex: 0 });
  addItem(db, 'order', 'a', { sortIndex: 3 });
  addItem(db, 'order', 'a modifier', { parentId: 'a', sortIndex: 0 });
  addItem(db, 'order', 'gone', { sortIndex: 4, status: 'deleted' });
  addItem(db, 'order', 'b', { sortIndex: 5 });
});

const topLevelIds = () =>
  readItems(db, 'order')
    .filter((line) => line.parentId === null)
    .map((line) => line.id);

it('lets the named lines swap places around those that stay', () => {
  expect(doReorderOrderItems(db, 'order', ['b', 'a'])).toBe(true);
  expect(topLevelIds()).toEqual(['covers', 'b', 'gone', 'a']);
  expect(queuedGestures(db, 'order')).toEqual([
    { kind: 'reorderOrderItems', orderId: 'order', locationId: 'trattoria', itemIds: ['b', 'a'] },
  ]);
});

it('queues nothing when the lines stand like that already', () => {
  expect(doReorderOrderItems(db, 'order', ['a', 'b'])).toBe(false);
  expect(queuedKinds(db, 'order')).toEqual([]);
});

it.each([
  { ids: ['covers'], message: 'Row covers is a cover row: it does not move' },
  { ids: ['a modifier'], message: 'Row a modifier is not a top-level row of order order' },
  { ids: ['gone'], message: 'Row gone is already deleted: it has no place to move to' },
  { ids: ['b', 'a', 'b'], message: 'Row b is named twice in one reorder' },
])('refuses to reorder $ids', ({ ids, message }) => {
  expect(() => doReorderOrderItems(db, 'order', ids)).toThrow(message);
});
