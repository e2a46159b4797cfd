import { beforeEach, describe, expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { saveServerSnapshot } from '../../snapshots/server-snapshots';
import type { OrderSnapshot } from '../../snapshots/order-snapshot';
import { markDone, retryFlagged } from './command-moves';
import type { CommandState } from './command-state';
import { laneToWaitFor, tableLaneToWaitFor } from './lanes-to-wait-for';
import { canStillLeave, hasSendable, nextSendable } from './next-sendable';
import { queued } from './outbox-fixture';

let db: LocalDb;
beforeEach(() => void (db = newTillDb()));

const sendable = () => nextSendable(db).map(({ id }) => id);

it('offers the oldest command of each lane, the lane without a key included, in the order of the queue', () => {
  const heads = [queued(db, 'b'), queued(db, null), queued(db, 'a', { state: 'sending' })];
  queued(db, 'a', { state: 'flagged' });
  queued(db, 'b');
  queued(db, null);
  expect(sendable()).toEqual(heads);
});

it.each<CommandState>(['flagged', 'parked'])('holds a lane back behind a %s command, until that one moves', (state) => {
  queued(db, 'a', { state: 'done' });
  const head = queued(db, 'a', { state });
  const behind = queued(db, 'a');
  expect(sendable()).toEqual([]);
  expect(canStillLeave(db, behind)).toBe(false);
  db.run(`UPDATE outbox_command SET state = 'flagged' WHERE id = ?`, [head]);
  retryFlagged(db, head);
  expect(sendable()).toEqual([head]);
  expect(canStillLeave(db, behind)).toBe(true);
});

describe('a command that waits for another lane', () => {
  // "stuck order" is held up by a customer whom the cloud refused: it moves as little as one that is flagged itself.
  const prepare = () => {
    addOrder(db, 'order');
    addOrder(db, 'stuck order');
    queued(db, 'refused customer', { kind: 'createCustomer', state: 'flagged' });
    queued(db, 'stuck order', { waitsForLane: 'refused customer' });
  };

  it.each<[lane: string, head: CommandState | null, leaves: boolean, canStillLeave: boolean]>([
    ['order', null, true, true],
    ['order', 'done', true, true],
    ['order', 'discarded', true, true],
    ['order', 'sending', false, true],
    ['order', 'flagged', true, true],
    ['order', 'parked', true, true],
    ['new customer', 'pending', false, true],
    ['new customer', 'flagged', false, false],
    ['new customer', 'parked', false, false],
    ['known customer', 'pending', false, true],
    ['known customer', 'flagged', true, true],
    ['stuck order', null, true, true],
  ])('for %s, whose head is %s: leaves now %s, ever %s', (lane, state, leaves, ever) => {
    prepare();
    const kind = lane === 'new customer' ? 'createCustomer' : 'updateCustomer';
    if (state) queued(db, lane, { state, kind });
    const waiting = queued(db, 'waiting', { waitsForLane: lane });
    expect(sendable().includes(waiting)).toBe(leaves);
    expect(hasSendable(db, 'waiting')).toBe(leaves);
    expect(canStillLeave(db, waiting)).toBe(ever);
  });
});

it('sends a photo before what refers to it', () => {
  const upload = queued(db, 'media:m1', { kind: 'uploadWorkMedia' });
  const note = queued(db, 'work:w1', { kind: 'addWorkNote', variables: { input: { photo: { $media: 'm1' } } } });
  const other = queued(db, 'work:w2', { kind: 'addWorkNote', variables: { photo: { $media: 'sent before' } } });
  expect(sendable()).toEqual([upload, other]);
  db.run(`UPDATE outbox_command SET state = 'done' WHERE id = ?`, [upload]);
  expect(sendable()).toEqual([note, other]);
});

describe('an order on its way to a table waits for', () => {
  const waitsFor = (tableId = 'table') => tableLaneToWaitFor(db, tableId, 'new');

  it('the last one that is leaving it, unless that one is stuck', () => {
    addOrder(db, 'eating', { tableId: 'table' });
    queued(db, 'eating', { kind: 'addOrderItem' });
    addOrder(db, 'elsewhere', { tableId: 'other' });
    queued(db, 'elsewhere', { kind: 'closeOrder' });
    expect(waitsFor()).toBeNull();

    queued(db, 'refused customer', { kind: 'createCustomer', state: 'flagged' });
    for (const lane of ['paid', 'closed']) addOrder(db, lane, { tableId: 'table' });
    queued(db, 'paid', { kind: 'recordPayment' });
    queued(db, 'closed', { kind: 'closeOrder' });
    queued(db, 'paid', { kind: 'setOrderNote' });
    expect(waitsFor()).toBe('closed');

    db.run(`UPDATE outbox_command SET waits_for_lane = 'refused customer' WHERE kind = 'closeOrder'`);
    expect(waitsFor()).toBe('paid');
    db.run(`UPDATE outbox_command SET state = 'flagged' WHERE order_id = 'paid'`);
    expect(waitsFor()).toBeNull();
  });

  it('one that has moved on, from wherever it sat on the way', () => {
    const tables = ['first', 'second', 'third', 'fourth'];
    const waits = () => tables.map((tableId) => waitsFor(tableId) === 'moving');
    addOrder(db, 'moving', { tableId: 'fourth' });
    const opening = queued(db, 'moving', { kind: 'createOrder', variables: { tableId: 'first' } });
    const moves = ['second', 'third', 'fourth'].map((tableId) =>
      queued(db, 'moving', { kind: 'moveOrderToTable', variables: { tableId } }),
    );
    expect(waits()).toEqual([true, true, true, false]);

    for (const id of [opening, moves[0]!]) markDone(db, id);
    expect(waits()).toEqual([false, true, true, false]);
    db.run('DELETE FROM outbox_command WHERE id IN (?, ?)', [opening, moves[0]!]);
    saveServerSnapshot(db, { id: 'moving', updatedAt: '1', tableId: 'second' } as OrderSnapshot);
    expect(waits()).toEqual([false, true, true, false]);
  });
});

it('two orders that change places over a free table do not wait for each other', () => {
  const [one, other] = ['one', 'other'].map((lane) => {
    addOrder(db, lane);
    return queued(db, lane, { waitsForLane: lane === 'one' ? null : 'one' });
  });
  queued(db, 'one', { waitsForLane: 'other' });
  markDone(db, one!);
  expect(sendable()).toEqual([other]);
});

it('a command about a customer waits while the cloud has not heard of them', () => {
  queued(db, 'known', { state: 'done' });
  queued(db, 'new');
  expect([laneToWaitFor(db, 'known'), laneToWaitFor(db, 'new')]).toEqual([null, 'new']);
});
