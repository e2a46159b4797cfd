import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import type { OrderSnapshot } from '../../snapshots/order-snapshot';
import { markCommandPrinted, wasCommandPrinted } from '../printed-commands';
import { readServerSnapshot, saveServerSnapshot, serverSnapshotIsStale } from '../../snapshots/server-snapshots';
import type { CommandState } from './command-state';
import { queued } from './outbox-fixture';
import * as queries from './outbox-queries';
import { pruneSettledCommands } from './prune-settled-commands';
import { noteOutcomeSeen, unseenOutcomes } from './unseen-outcomes';

const NOW = Date.parse('2026-03-10T12:00:00.000Z');
const ago = (ms: number) => new Date(NOW - ms).toISOString();
const DAY = 86_400_000;

let db: LocalDb;
beforeEach(() => void (db = newTillDb()));

it('counts what is on its way, refused, set aside and not sent at all', () => {
  const states: CommandState[] = ['pending', 'sending', 'done', 'flagged', 'parked', 'discarded'];
  for (const lane of ['order', 'work:w', null]) for (const state of states) queued(db, lane, { state });
  expect(queries.pendingCount(db)).toBe(6);
  expect(queries.unsentCount(db)).toBe(12);
  expect(queries.unconfirmedCountOfKind(db, 'addOrderItem')).toBe(12);
  expect(queries.flaggedCount(db)).toBe(3);
  expect(queries.flaggedCommands(db).map(({ orderId }) => orderId)).toEqual(['order', 'work:w']);
  queued(db, 'scan:s', { state: 'parked' });
  expect(queries.parkedCount(db)).toBe(2);
  expect(queries.parkedCommands(db).map(({ orderId }) => orderId)).toEqual(['order', null]);
  expect(queries.queuedInLane(db, 'order').map(({ state }) => state)).toEqual(['pending', 'sending']);
});

it('tells the kinds of a lane, and whether the cloud has confirmed one since', () => {
  const kinds = ['setOrderNote', 'addOrderItem', 'setOrderNote'] as const;
  for (const kind of kinds) queued(db, 'order', { kind });
  queued(db, 'order', { kind: 'recordPayment', state: 'flagged' });
  expect(queries.pendingKinds(db, 'order')).toEqual(['setOrderNote', 'addOrderItem']);
  expect(queries.notDoneKindsInLane(db, 'order')).toContain('recordPayment');

  queued(db, 'order', { state: 'done', updatedAt: ago(5) });
  const confirmedSince = (ms: number) => queries.hasConfirmedSince(db, 'order', ago(ms));
  expect([confirmedSince(6), confirmedSince(5), confirmedSince(4)]).toEqual([true, true, false]);
});

it('names the orders that something was settled for, and which of them lost something', () => {
  for (const id of ['b', 'a', 'before', 'busy']) addOrder(db, id);
  queued(db, 'b', { state: 'done', updatedAt: ago(5) });
  queued(db, 'a', { state: 'done', updatedAt: ago(4) });
  queued(db, 'a', { state: 'discarded', updatedAt: ago(4) });
  queued(db, 'before', { state: 'done', updatedAt: ago(6) });
  queued(db, 'busy', { updatedAt: ago(0) });
  queued(db, 'a customer', { state: 'done', updatedAt: ago(0) });
  expect(queries.ordersSettledSince(db, ago(5))).toEqual([
    { orderId: 'a', discarded: true },
    { orderId: 'b', discarded: false },
  ]);
});

it('tells of what didn’t go as somebody wanted until they have seen to it, and of what happens again', () => {
  const refused = { kind: 'moveOrderToTable', rule: 'table_occupied', state: 'discarded' } as const;
  const ids = () => unseenOutcomes(db).map(({ id }) => id);
  const first = queued(db, 'order', { ...refused, updatedAt: ago(30 * DAY) });
  const second = queued(db, 'order', refused);
  const another = queued(db, 'another', refused);
  queued(db, 'order', { state: 'discarded', rule: 'nobody is told' });
  expect(ids()).toEqual([first, second, another]);
  noteOutcomeSeen(db, second);
  const third = queued(db, 'order', refused);
  expect(ids()).toEqual([another, third]);
});

it('forgets after a week what is over, but nothing of an open order and nothing that was discarded', () => {
  addOrder(db, 'open');
  addOrder(db, 'closed', { status: 'closed' });
  const copy = (id: string, updatedAt: string) => saveServerSnapshot(db, { id, updatedAt } as OrderSnapshot);
  for (const [lane, state, days] of [
    ['closed', 'done', 8],
    [null, 'done', 8],
    ['closed', 'done', 6],
    ['closed', 'discarded', 8],
    ['closed', 'flagged', 8],
    ['open', 'done', 8],
  ] as const) {
    queued(db, lane, { state, updatedAt: ago(days * DAY) });
  }
  for (const id of ['open', 'closed']) copy(id, ago(8 * DAY));
  markCommandPrinted(db, 'old', ago(8 * DAY));
  markCommandPrinted(db, 'recent', ago(6 * DAY));

  expect(pruneSettledCommands(db, NOW)).toBe(4);
  expect(db.all('SELECT order_id AS lane, state FROM outbox_command ORDER BY seq')).toEqual([
    { lane: 'closed', state: 'done' },
    { lane: 'closed', state: 'discarded' },
    { lane: 'closed', state: 'flagged' },
    { lane: 'open', state: 'done' },
  ]);
  expect([readServerSnapshot(db, 'open'), readServerSnapshot(db, 'closed')]).toEqual([expect.anything(), null]);
  expect([wasCommandPrinted(db, 'old'), wasCommandPrinted(db, 'recent')]).toEqual([false, true]);
});

it('keeps the first mark of a printed sheet and the newest copy of an order', () => {
  markCommandPrinted(db, 'command', ago(2), 'server');
  markCommandPrinted(db, 'command', ago(1), 'local');
  expect([wasCommandPrinted(db, 'command', 'server'), wasCommandPrinted(db, 'command', 'local')]).toEqual([
    true,
    false,
  ]);

  const copy = (updatedAt: string, note: string) =>
    saveServerSnapshot(db, { id: 'order', updatedAt, note } as OrderSnapshot);
  copy('2', 'kept');
  copy('2', 'same age');
  copy('1', 'older');
  expect(readServerSnapshot(db, 'order')?.note).toBe('kept');
  expect(['1', '2', '3'].map((at) => serverSnapshotIsStale(db, 'order', at))).toEqual([false, false, true]);
});
