import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import type { OrderSnapshot } from '../../snapshots/order-snapshot';
import { markCommandPrinted, wasCommandPrinted } from '../printed-commands';
import { readServerSnapshot, saveServerSnapshot, serverSnapshotIsStale } from '../../snapshots/server-snapshots';
import { markDoneWithNotice } from './command-moves';
import type { CommandState } from './command-state';
import { queued } from './outbox-fixture';
import type { Queued } from './outbox-fixture';
import * as queries from './outbox-queries';
import { pruneSettledCommands } from './prune-settled-commands';
import * as memories from './refusal-memories';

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

it('remembers for ten minutes why something a person did has not happened', () => {
  const refused = (lane: string, back: number, command: Queued) =>
    queued(db, lane, { state: 'discarded', updatedAt: ago(back), ...command });
  const move = { kind: 'moveOrderToTable', rule: 'table_occupied', variables: { tableId: 't' } } as const;
  refused('forgotten', 600_001, move);
  refused('moved', 600_000, move);
  db.run(`UPDATE outbox_command SET variables = 'unreadable' WHERE id = ?`, [refused('unreadable', 1, move)]);
  expect(memories.recentTableMoveRefusals(db, NOW)).toEqual([
    { orderId: 'unreadable', tableId: null, updatedAt: ago(1) },
    { orderId: 'moved', tableId: 't', updatedAt: ago(600_000) },
  ]);

  refused('closed', 3, { rule: 'order_not_open', variables: { id: 'line' } });
  refused('closed too', 3, { rule: 'order_not_open', kind: 'setOrderNote', variables: { id: 'no line' } });
  refused('closed', 2, { rule: 'order_not_open' });
  refused('closed', 1, { rule: 'order_not_open' });
  expect(memories.recentOrderClosedElsewhere(db, NOW)).toEqual([
    { orderId: 'closed', kind: 'addOrderItem', itemId: 'line', updatedAt: ago(3), others: 2 },
    { orderId: 'closed too', kind: 'setOrderNote', itemId: null, updatedAt: ago(3), others: 0 },
  ]);

  refused('customer', 1, { kind: 'updateCustomer', rule: 'customer_has_documents' });
  expect(memories.recentCustomerDemotionRefusals(db, NOW)).toEqual([{ customerId: 'customer', updatedAt: ago(1) }]);
  const commandId = queued(db, null);
  markDoneWithNotice(db, commandId, 'manca la carta');
  expect(memories.recentMotherPrintNotices(db)).toMatchObject([{ commandId, orderId: null, notice: 'manca la carta' }]);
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
