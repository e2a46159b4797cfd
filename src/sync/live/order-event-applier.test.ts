import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ServerTableChange } from '../../api/operations/orders/floor';
import { TableKind, TableStatus } from '../../api/schema-enums';
import { writeFloorTables } from '../../store/catalogue/download/floor-tables';
import { log } from '../../platform/log';
import { FailingDisk } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { collectedCentsOf } from '../../store/payments/collected-money';
import { markPaymentSynced } from '../../store/payments/local-payment';
import { takePayment } from '../../store/payments/payment-fixtures';
import { setLinkState } from '../link-state';
import { markDone } from '../outbox/queue/command-moves';
import { queued } from '../outbox/queue/outbox-fixture';
import { applyHeldSnapshot } from '../snapshots/held-snapshots';
import { snapshotOf } from '../snapshots/snapshot-fixtures';
import { createOrderEventApplier, type OrderEventApplier } from './order-event-applier';

let db: LocalDb;
let applier: OrderEventApplier;
const syncTables = vi.fn(async () => {});
const pullEverything = vi.fn();
const lookForPayments = vi.fn();

const listen = (to: LocalDb) => {
  db = to;
  const calls = { syncTables, pullEverything, lookForPayments };
  applier = createOrderEventApplier({ db, locationId: 'trattoria', debounceMs: 500, ...calls });
};
beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse('2026-03-01T20:00:02.000Z') });
  vi.clearAllMocks();
  listen(newTillDb());
});
afterEach(() => {
  setLinkState('server');
  vi.useRealTimers();
});

const pushOrder = (note: string, facts = {}) =>
  applier.push({ kind: 'order', order: snapshotOf('order', { note, ...facts }) });
const noteNow = () => readOrder(db, 'order')?.note;

it('writes the last word on an order once, half a second after the first', async () => {
  pushOrder('first');
  await vi.advanceTimersByTimeAsync(400);
  pushOrder('second');
  expect(noteNow()).toBeUndefined();
  await vi.advanceTimersByTimeAsync(100);
  expect(noteNow()).toBe('second');

  pushOrder('third');
  applier.dispose();
  await vi.advanceTimersByTimeAsync(1000);
  expect(noteNow()).toBe('second');
});

it('writes what the disk had no room for as soon as there is', async () => {
  vi.spyOn(log, 'warn').mockReturnValue();
  const disk = new FailingDisk();
  listen(openTillDb(':memory:', undefined, disk.open));
  disk.fill();
  pushOrder('first');
  await vi.advanceTimersByTimeAsync(5000);
  expect(noteNow()).toBeUndefined();
  disk.clear();
  await vi.advanceTimersByTimeAsync(500);
  expect(noteNow()).toBe('first');
});

it('keeps what was done here until the cloud has heard of it', async () => {
  addOrder(db, 'order');
  const command = queued(db, 'order');
  pushOrder('from elsewhere');
  await vi.advanceTimersByTimeAsync(500);
  expect(noteNow()).toBeNull();

  markDone(db, command);
  applyHeldSnapshot(db, 'order');
  expect(noteNow()).toBe('from elsewhere');
});

it("doesn't forget a payment that the cloud has just taken from this till", async () => {
  addOrder(db, 'order');
  takePayment(db, 'payment');
  markPaymentSynced(db, 'payment', 'in the cloud', new Date().toISOString());
  pushOrder('');
  await vi.advanceTimersByTimeAsync(500);
  expect(collectedCentsOf(db, 'order')).toBe(1000);
});

it('leaves the orders of a handheld to its mother till', async () => {
  setLinkState('mother');
  pushOrder('');
  await vi.advanceTimersByTimeAsync(500);
  expect(readOrder(db, 'order')).toBeNull();
});

const PLACE = { x: 1, y: 1, width: 2, height: 2, rotation: null, shape: null };
const TABLE = { id: 'table', name: '4', sortOrder: 1, floorId: 'sala', kind: TableKind.Physical, ...PLACE };
const PUSHED: ServerTableChange = {
  ...TABLE,
  status: TableStatus.Active,
  archivedAt: null,
  coveredById: null,
  splitParent: null,
};

it.each<[what: string, change: Partial<ServerTableChange>, isNews: boolean]>([
  ['as it is', {}, false],
  ['renamed', { name: '4 bis' }, true],
  ['moved to a new floor', { floorId: 'giardino' }, true],
  ['joined with another', { coveredById: 'table 5' }, true],
  ['split from another', { splitParent: { id: 'table 5' } }, true],
  ['new', { id: 'table 6' }, true],
  ['archived long ago', { id: 'table 7', archivedAt: '2025-01-01T00:00:00.000Z' }, false],
])('downloads the floors for a table that is not what the till has: %s', async (_what, change, isNews) => {
  const table = { ...TABLE, activeOrderId: null, schedule: null };
  const floor = { id: 'sala', name: 'Sala', sortOrder: 1, schedule: null, tables: [table] };
  writeFloorTables(db, 'trattoria', { floorsWithTables: [floor], unassignedTables: [] }, new Map(), '');
  applier.push({ kind: 'table', table: { ...PUSHED, ...change } });
  await vi.advanceTimersByTimeAsync(500);
  expect(syncTables).toHaveBeenCalledTimes(isNews ? 1 : 0);
});
