import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ServerOrder } from '../../api/operations/orders/orders';
import type { LocalDb } from '../../store/local-db';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOpenOrders, readOrder } from '../../store/orders/work-order';
import { subscribeOrdersTouched } from '../outbox/orders-touched';
import { markDone } from '../outbox/queue/command-moves';
import { queued } from '../outbox/queue/outbox-fixture';
import { applyHeldIfSettled } from '../snapshots/held-snapshots';
import { MAX_PAGES } from './list-pages';
import { answering, listedOrder } from './pull-fixtures';
import { pullOpenOrders, pullOrder, pullOrdersChangedSince } from './pull-orders';

const CLOUD_TIME = '2026-03-01T20:00:00.000Z';
const HOUR_MS = 3_600_000;

let db: LocalDb;
beforeEach(() => void (db = newTillDb()));
afterEach(() => void vi.useRealTimers());

const page = (orders: ServerOrder[], endCursor?: string | null, serverTime = CLOUD_TIME) => ({
  ordersByLocation: { nodes: orders, hasMore: endCursor !== undefined, endCursor: endCursor ?? null, serverTime },
});
const openIds = () => readOpenOrders(db, 'trattoria').map(({ id }) => id);

it.each([
  ['an hour ahead', HOUR_MS],
  ['a day behind', -24 * HOUR_MS],
])('reads the open orders to the end, and how the others ended, on a device that is %s', async (_how, offMs) => {
  vi.useFakeTimers({ now: Date.parse(CLOUD_TIME) + offMs, toFake: ['Date'] });
  for (const id of ['canceled', 'unheard of']) addOrder(db, id, { serverUpdatedAt: '2026-03-01T19:59:59.999Z' });
  addOrder(db, 'confirmed meanwhile', { serverUpdatedAt: '2026-03-01T20:00:00.001Z' });
  const { executor, asked } = answering(
    page([listedOrder('first')], 'cursor'),
    page([listedOrder('second')], undefined, '2026-03-01T20:00:02.000Z'),
    { order: listedOrder('canceled', { status: 'canceled' }) },
    { order: null },
  );
  expect(await pullOpenOrders(executor, db, 'trattoria')).toEqual({
    applied: ['first', 'second'],
    skipped: [],
    closed: ['canceled', 'unheard of'],
    serverTime: CLOUD_TIME,
  });
  expect(asked.map(({ after, id }) => after ?? id)).toEqual([undefined, 'cursor', 'canceled', 'unheard of']);
  expect(openIds()).toEqual(['confirmed meanwhile', 'first', 'second']);
  expect(readOrder(db, 'canceled')?.status).toBe('canceled');
});

it('closes no order that it hasn’t asked about: its last gesture reached the cloud while the others were read', async () => {
  for (const id of ['first', 'second', 'third']) addOrder(db, id, { serverUpdatedAt: '2026-03-01T19:00:00.000Z' });
  const dish = queued(db, 'second', { kind: 'addOrderItem' });
  const ended = (id: string) => ({ order: listedOrder(id, { status: 'closed', note: 'paid elsewhere' }) });
  const { executor, asked } = answering(page([]), ended('first'), ended('third'), ended('second'));
  const { execute } = executor;
  executor.execute = async (...given) => {
    if (asked.length === 2) markDone(db, dish);
    return execute(...given);
  };
  await pullOpenOrders(executor, db, 'trattoria');
  expect(readOrder(db, 'second')).toMatchObject({ status: 'closed', note: 'paid elsewhere' });
});

it.each([
  { list: 'never ends', cursor: () => String(Math.random()), pages: MAX_PAGES },
  { list: 'leads back to the same page', cursor: () => 'cursor', pages: 2 },
  { list: 'does not say how it goes on', cursor: () => null, pages: 1 },
])('closes nothing when the list $list', async ({ cursor, pages }) => {
  addOrder(db, 'on a later page', { serverUpdatedAt: '2026-03-01T19:00:00.000Z' });
  const { executor, asked } = answering(...Array.from({ length: pages }, () => page([], cursor())));
  const result = await pullOpenOrders(executor, db, 'trattoria');
  expect(result).toEqual({ applied: [], skipped: [], closed: [], serverTime: null });
  expect(asked).toHaveLength(pages);
});

it('reads changes from a little earlier, and each page again from the last millisecond of the one before', async () => {
  const { executor, asked } = answering(
    page([listedOrder('table'), listedOrder('counter', { updatedAt: '2026-03-01T19:59:40.000Z' })], null),
    page([listedOrder('closed', { status: 'closed' })]),
  );
  const result = await pullOrdersChangedSince(executor, db, 'trattoria', CLOUD_TIME);
  expect(result).toEqual({ applied: ['table', 'counter', 'closed'], skipped: [], closed: [], serverTime: CLOUD_TIME });
  expect(asked.map(({ updatedAfter }) => updatedAfter)).toEqual([
    '2026-03-01T19:59:30.000Z',
    '2026-03-01T19:59:39.999Z',
  ]);
  expect(openIds()).toEqual(['counter', 'table']);
});

it('shows what it read of an order once the payment taken here has left', async () => {
  addOrder(db, 'order');
  const payment = queued(db, 'order', { kind: 'recordPayment' });
  const { executor } = answering(page([listedOrder('order', { note: 'from elsewhere' })]));
  expect(await pullOpenOrders(executor, db, 'trattoria')).toMatchObject({ skipped: ['order'] });
  expect(readOrder(db, 'order')?.note).toBeNull();
  markDone(db, payment);
  applyHeldIfSettled(db, 'order');
  expect(readOrder(db, 'order')?.note).toBe('from elsewhere');
});

it('names the orders that it changed before it broke off', async () => {
  const touched = vi.fn();
  const stop = subscribeOrdersTouched(touched);
  const { executor } = answering(page([listedOrder('table')], 'cursor'), new Error('cut'));
  await expect(pullOpenOrders(executor, db, 'trattoria')).rejects.toThrow('cut');
  expect(touched).toHaveBeenCalledWith(['table']);
  stop();
});

it('gives up on changes that fill a page within one millisecond, and says that it has not seen them all', async () => {
  const { executor, asked } = answering(page([listedOrder('order', { updatedAt: '2026-03-01T19:59:30.001Z' })], null));
  const result = await pullOrdersChangedSince(executor, db, 'trattoria', CLOUD_TIME);
  expect(result).toMatchObject({ applied: ['order'], serverTime: null });
  expect(asked).toHaveLength(1);
});

it('changes nothing for an order that the cloud does not know', async () => {
  addOrder(db, 'order');
  const { executor } = answering({ order: null });
  expect(await pullOrder(executor, db, 'trattoria', 'order')).toEqual({ applied: [], skipped: [] });
  expect(openIds()).toEqual(['order']);
});
