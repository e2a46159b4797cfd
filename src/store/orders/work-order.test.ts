import { expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { addOrder, newTillDb } from './order-fixtures';
import {
  markPaidCentsAskedAt,
  readOpenOrders,
  readOrder,
  readOrdersByStatus,
  readPaidCentsAskedAt,
  resolveOrderId,
  type WorkOrder,
} from './work-order';

it('writes an order over itself whole, but not what only the sync knows of it', () => {
  const db = newTillDb();
  const takeaway: WorkOrder = {
    id: 'order',
    locationId: 'trattoria',
    tableId: null,
    channel: 'delivery',
    people: 3,
    status: 'open',
    displayNumber: '12',
    note: 'senza fretta',
    paidCents: 500,
    serverUpdatedAt: '2026-03-01T19:01:00.000Z',
    localUpdatedAt: '2026-03-01T19:02:00.000Z',
    createdAt: '2026-03-01T19:00:00.000Z',
    customerId: 'customer',
    customerName: 'Anna',
    customerPhone: '347 1234567',
    addressId: 'address',
    scheduledAt: '2026-03-01T20:00:00.000Z',
    expectedAt: '2026-03-01T20:05:00.000Z',
    deliveryStreet: 'Via Roma',
    deliveryHouseNumber: '1/A',
    deliveryPostalCode: '16121',
    deliveryCity: 'Genova',
    deliveryProvince: 'GE',
    deliveryNotes: 'secondo piano',
    deliveryZoneId: 'zone',
    origin: 'online',
    kitchenReleaseAt: '2026-03-01T19:40:00.000Z',
  };
  addOrder(db, 'order', takeaway);
  expect(readOrder(db, 'order')).toEqual(takeaway);

  db.run(`UPDATE work_order SET previous_id = 'made-here'`);
  markPaidCentsAskedAt(db, 'order', '2026-03-01T19:03:00.000Z');
  addOrder(db, 'order', { people: 4 });
  expect(readOrder(db, 'order')).toMatchObject({ people: 4, customerId: null, deliveryStreet: null, origin: null });
  expect(readPaidCentsAskedAt(db, 'order')).toBe('2026-03-01T19:03:00.000Z');
  expect([resolveOrderId(db, 'made-here'), resolveOrderId(db, 'order'), resolveOrderId(db, 'nobody')]).toEqual([
    'order',
    'order',
    null,
  ]);
});

it('lists the open orders oldest first and the others newest first, of one location', () => {
  const db = newTillDb();
  for (const status of ['open', 'closed'] as const) {
    addOrder(db, `${status}-b`, { status });
    addOrder(db, `${status}-a`, { status });
    addOrder(db, `${status}-late`, { status, createdAt: '2026-03-01T21:00:00.000Z' });
    addOrder(db, `${status}-elsewhere`, { status, locationId: 'bar' });
  }
  const ids = (orders: WorkOrder[]) => orders.map(({ id }) => id);
  expect(ids(readOpenOrders(db, 'trattoria'))).toEqual(['open-a', 'open-b', 'open-late']);
  expect(ids(readOrdersByStatus(db, 'trattoria', 'closed'))).toEqual(['closed-late', 'closed-a', 'closed-b']);
});

it.each([
  ['people', 2.5, 'Column "people" is not a safe integer: 2.5'],
  ['paid_cents', 'ten', 'Column "paid_cents" is not a safe integer: ten'],
  ['note', new Uint8Array([1]), 'Column "note" is not text: 1'],
])('refuses to work with an order whose %s is broken', (column, value, message) => {
  const db = newTillDb();
  addOrder(db, 'order');
  db.run(`UPDATE work_order SET ${column} = ?`, [value]);
  expect(() => readOrder(db, 'order')).toThrow(message);
});

it('leaves out of a list only the order that is broken', () => {
  vi.spyOn(log, 'error').mockReturnValue();
  const db = newTillDb();
  for (const id of ['broken', 'sound']) addOrder(db, id);
  db.run(`UPDATE work_order SET people = 'many' WHERE id = 'broken'`);
  expect(readOpenOrders(db, 'trattoria').map(({ id }) => id)).toEqual(['sound']);
});
