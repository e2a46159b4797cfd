import { expect, it } from 'vitest';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOpenOrders, readOrder } from '../../store/orders/work-order';
import { queued } from '../outbox/queue/outbox-fixture';
import { closeOrdersAbsent } from './close-orders-absent';

const CUTOFF = '2026-03-01T20:00:00.000Z';

it.each([
  { source: 'server', closes: 'gone', keeps: ['at the cutoff', 'listed', 'never seen', 'with a gesture'] },
  { source: 'mother', closes: 'never seen', keeps: ['at the cutoff', 'gone', 'listed', 'with a gesture'] },
] as const)('closes only what the $source answers for', ({ source, closes, keeps }) => {
  const db = newTillDb();
  const serverUpdatedAt = '2026-03-01T19:59:59.999Z';
  addOrder(db, 'gone', { serverUpdatedAt, people: 5 });
  addOrder(db, 'listed', { serverUpdatedAt });
  addOrder(db, 'with a gesture', { serverUpdatedAt });
  queued(db, 'with a gesture', { state: 'parked' });
  addOrder(db, 'at the cutoff', { serverUpdatedAt: CUTOFF });
  addOrder(db, 'never seen');
  addOrder(db, 'elsewhere', { locationId: 'bar', serverUpdatedAt });

  expect(closeOrdersAbsent(db, 'trattoria', new Set(['listed']), CUTOFF, { source })).toEqual([closes]);
  expect(readOrder(db, closes)).toMatchObject({ status: 'closed', people: closes === 'gone' ? 5 : 2 });
  expect(readOpenOrders(db, 'trattoria').map(({ id }) => id)).toEqual(keeps);
});
