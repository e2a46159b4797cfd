import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { localOrderSnapshot } from './local-order-snapshot';

it('describes an order with every row it has, removed ones too', () => {
  const db = newTillDb();
  addOrder(db, 'order', { origin: 'online', customerName: 'Rossi' });
  addItem(db, 'order', 'dish', { status: 'deleted', sortIndex: 3 });
  addItem(db, 'order', 'modifier', { parentId: 'dish', vatRateBasisPoints: 2200, sortIndex: 4 });
  const snapshot = localOrderSnapshot(db, 'order', '2026-03-01T21:00:00.000Z');
  expect(snapshot).toMatchObject({
    paidCents: 0,
    updatedAt: '2026-03-01T19:00:00.000Z',
    askedAt: '2026-03-01T21:00:00.000Z',
    customerName: 'Rossi',
    origin: null,
    items: [
      { id: 'dish', parentOrderItemId: null, status: 'deleted', vatRatePercent: 10, sortOrder: 3 },
      { id: 'modifier', parentOrderItemId: 'dish', vatRatePercent: 22, sortOrder: 4 },
    ],
  });
  expect(localOrderSnapshot(db, 'gone', '')).toBeNull();
});
