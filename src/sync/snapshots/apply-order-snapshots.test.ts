import { beforeEach, describe, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { LocalDb } from '../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { orderTotals } from '../../store/orders/order-totals';
import { readOrder } from '../../store/orders/work-order';
import { readItem, readItems } from '../../store/orders/work-order-item';
import { collectedCentsOf } from '../../store/payments/collected-money';
import { markPaymentSynced } from '../../store/payments/local-payment';
import { takePayment } from '../../store/payments/payment-fixtures';
import { writeSessionChoice } from '../../store/settings/session-choice';
import { queued, type Queued } from '../outbox/queue/outbox-fixture';
import { listedOrder } from '../pull/pull-fixtures';
import type { OrderSnapshotItem } from './order-snapshot';
import { readServerSnapshot } from './server-snapshots';
import { applyOrderSnapshots } from './apply-order-snapshots';
import { lineOf, snapshotOf } from './snapshot-fixtures';
import { followMotherOn, markTakenByMother } from './taken-by-mother';
import { toSnapshot } from './to-snapshot';

let db: LocalDb;
beforeEach(() => void (db = newTillDb()));

const lineIds = () => readItems(db, 'order').map(({ id }) => id);

describe('what is written', () => {
  const manyLines = Array.from({ length: 60 }, (_, n) => lineOf(`line-${n}`, { sortOrder: n }));

  it('is the whole order when the till has never seen it', () => {
    const modifier = lineOf('buffalo', { parentOrderItemId: 'pizza', vatRatePercent: 22, sortOrder: 1 });
    const snapshot = snapshotOf('order', { customerName: 'Rossi', items: [lineOf('pizza'), modifier] });
    expect(applyOrderSnapshots(db, [snapshot])).toEqual({ applied: ['order'], skipped: [] });
    expect(readOrder(db, 'order')).toMatchObject({
      displayNumber: '12',
      customerName: 'Rossi',
      createdAt: snapshot.createdAt,
      serverUpdatedAt: snapshot.updatedAt,
    });
    expect(readItems(db, 'order')).toMatchObject([
      { id: 'pizza', parentId: null, vatRateBasisPoints: 1000, primaryDepartmentIds: ['oven'] },
      { id: 'buffalo', parentId: 'pizza', vatRateBasisPoints: 2200 },
    ]);
  });

  it('is one line when one line has changed, and nothing when nothing has', () => {
    applyOrderSnapshots(db, [snapshotOf('order', { items: manyLines })]);
    const writes: string[] = [];
    const watched: LocalDb = {
      ...db,
      run: (sql, params) => (writes.push(/(INTO|UPDATE|FROM) (\w+)/.exec(sql)![2]!), db.run(sql, params)),
    };
    const items = manyLines.with(7, lineOf('line-7', { sortOrder: 7, status: 'served' }));
    const changed = snapshotOf('order', { updatedAt: '2026-03-01T20:05:00.000Z', items });
    expect(applyOrderSnapshots(watched, [changed]).applied).toEqual(['order']);
    expect(writes.sort()).toEqual(['server_order_snapshot', 'work_order', 'work_order', 'work_order_item']);
    expect(readItems(db, 'order')[7]).toMatchObject({ id: 'line-7', status: 'served' });

    writes.length = 0;
    expect(applyOrderSnapshots(watched, [changed]).applied).toEqual(['order']);
    expect(writes).toEqual([]);
  });

  it('takes away the lines that the cloud no longer has, also when as many have come', () => {
    addOrder(db, 'order');
    for (const id of ['made-here', 'kept']) addItem(db, 'order', id);
    applyOrderSnapshots(db, [snapshotOf('order', { items: [lineOf('kept'), lineOf('made-there', { sortOrder: 1 })] })]);
    expect(lineIds()).toEqual(['kept', 'made-there']);
    applyOrderSnapshots(db, [snapshotOf('order')]);
    expect(lineIds()).toEqual([]);
  });
});

describe('what a person has done', () => {
  const CONFIRMED: Queued = { state: 'done', updatedAt: '2026-03-01T20:02:01.000Z' };

  it.each<[what: string, command: Queued, askedAt: string, options: object, applied: boolean]>([
    ['on its way', { state: 'sending' }, '2026-03-01T20:00:01.000Z', { held: true }, false],
    ['refused, and nobody has decided yet', { state: 'flagged' }, '2026-03-01T20:00:01.000Z', {}, false],
    ['on its way, says a handheld to its mother', { state: 'pending' }, '', { source: 'mother' }, false],
    ['given up', { state: 'discarded' }, '2026-03-01T20:00:01.000Z', {}, true],
    ['confirmed just after the cloud was asked', CONFIRMED, '2026-03-01T20:00:01.000Z', {}, false],
    [
      'confirmed while the clock was set forward',
      { ...CONFIRMED, updatedAt: '2026-03-02T20:00:01.000Z' },
      '2026-03-01T20:00:01.000Z',
      {},
      false,
    ],
    ['confirmed before the cloud was asked', CONFIRMED, '2026-03-01T20:02:01.001Z', {}, true],
    ['confirmed, and the snapshot has waited for it', CONFIRMED, '2026-03-01T20:00:01.000Z', { held: true }, true],
    ['confirmed, and nobody knows when the cloud was asked', CONFIRMED, '', {}, false],
  ])('stands while it is %s', (_what, command, askedAt, options, applied) => {
    addOrder(db, 'order', { note: 'mine' });
    queued(db, 'order', command);
    const snapshot = snapshotOf('order', { note: 'theirs', askedAt });
    expect(applyOrderSnapshots(db, [snapshot], options)[applied ? 'applied' : 'skipped']).toEqual(['order']);
    expect(readOrder(db, 'order')?.note).toBe(applied ? 'theirs' : 'mine');
    // Skipped or not, it is the latest that the cloud has said.
    expect(readServerSnapshot(db, 'order')).toEqual('source' in options ? null : snapshot);
  });

  it.each<[state: Queued['state'], applied: string[]]>([
    ['pending', []],
    ['sending', []],
    ['flagged', ['theirs']],
  ])('at a table whose opening is %s waits for what the cloud makes of two orders there', (state, applied) => {
    queued(db, 'mine', { kind: 'createOrder', variables: { tableId: 'table-4' }, state });
    const elsewhere = snapshotOf('elsewhere', { tableId: 'table-5' });
    expect(applyOrderSnapshots(db, [snapshotOf('theirs'), elsewhere]).applied).toEqual([...applied, 'elsewhere']);
  });

  it('is not undone by an older word of the cloud, only by the mother till, who has no part in its time', () => {
    const serverUpdatedAt = '2026-03-01T20:00:00.001Z';
    addOrder(db, 'order', { note: 'newer', serverUpdatedAt });
    expect(applyOrderSnapshots(db, [snapshotOf('order')]).skipped).toEqual(['order']);
    expect(applyOrderSnapshots(db, [snapshotOf('order')], { source: 'mother' }).applied).toEqual(['order']);
    expect(readOrder(db, 'order')).toMatchObject({ note: null, serverUpdatedAt });
  });
});

it('keeps on a handheld what only its mother till has heard of, until the cloud knows it', () => {
  writeSessionChoice(db, { locationId: 'trattoria', terminalId: 'till', menuId: 'menu', mode: 'handheld' });
  addOrder(db, 'order');
  for (const id of ['hers', 'nobodys']) addItem(db, 'order', id);
  const done: Queued = { kind: 'addOrderItem', state: 'done', updatedAt: '2026-03-01T19:00:00.000Z' };
  markTakenByMother(db, queued(db, 'order', { ...done, variables: { id: 'hers' } }));
  const linesAfter = (minute: number, ...items: OrderSnapshotItem[]) => {
    applyOrderSnapshots(db, [snapshotOf('order', { updatedAt: `2026-03-01T20:0${minute}:00.000Z`, items })]);
    return lineIds();
  };
  expect(linesAfter(1)).toEqual(['hers']);
  expect(linesAfter(2, lineOf('hers'))).toEqual(['hers']);
  expect(linesAfter(3)).toEqual([]);
});

it('says on a handheld that dishes are in the kitchen only as long as its mother till does', () => {
  writeSessionChoice(db, { locationId: 'trattoria', terminalId: 'till', menuId: 'menu', mode: 'handheld' });
  addOrder(db, 'order');
  addItem(db, 'order', 'pizza', { status: 'fired' });
  const sent: Queued = { kind: 'submitOrder', state: 'done', updatedAt: '2026-03-01T19:00:00.000Z' };
  markTakenByMother(db, queued(db, 'order', { ...sent, variables: { itemIds: ['pizza'] } }));
  const told = snapshotOf('order', { items: [lineOf('pizza', { status: 'new' })] });
  const statusAfter = (minute: number) => {
    applyOrderSnapshots(db, [{ ...told, updatedAt: `2026-03-01T20:0${minute}:00.000Z` }]);
    return readItem(db, 'pizza')?.status;
  };
  expect(statusAfter(1)).toBe('fired');
  // Somebody gave up there what the cloud had refused.
  followMotherOn(db, told);
  expect(statusAfter(2)).toBe('new');
});

describe('the guests', () => {
  const cover = (quantity: number, facts = {}) => lineOf(`cover-${quantity}`, { type: 'cover', quantity, ...facts });

  it.each([
    { covers: 'as many as the live cover line says', items: [cover(3), cover(9, { status: 'deleted' })], people: 3 },
    { covers: 'none when their line was deleted', items: [cover(3, { status: 'deleted' })], people: 0 },
    { covers: 'none without a line where covers are sold', items: [], sellsCovers: true, people: 0 },
    { covers: 'those counted here where covers are not sold', items: [], people: 2 },
  ])('are $covers', ({ items, people, sellsCovers }) => {
    const payload = { id: 'coperto', name: 'Coperto', priceCents: 250, vatRatePercent: 10 };
    if (sellsCovers) replaceCatalog(db, 'cover', 'trattoria', [{ id: 'coperto', payload }], '');
    addOrder(db, 'order', { people: 2 });
    applyOrderSnapshots(db, [snapshotOf('order', { items })]);
    expect(readOrder(db, 'order')?.people).toBe(people);
  });
});

describe('the money', () => {
  it('counts once as soon as the cloud is asked after it has confirmed a payment', () => {
    const order = snapshotOf('order', { paidCents: 1000 });
    applyOrderSnapshots(db, [order]);
    takePayment(db, 'payment');
    markPaymentSynced(db, 'payment', 'known', '2026-03-01T21:00:00.000Z');
    applyOrderSnapshots(db, [{ ...order, askedAt: '2026-03-01T21:00:00.001Z' }]);
    expect(collectedCentsOf(db, 'order')).toBe(1000);
  });

  it.each([0, 1000])('just taken on a handheld counts once when its mother till knows of %i cents', (paidCents) => {
    addOrder(db, 'order');
    takePayment(db, 'payment');
    markPaymentSynced(db, 'payment', 'known', new Date().toISOString());
    const askedAt = new Date(Date.now() + 1).toISOString();
    for (const note of ['first', 'second']) {
      applyOrderSnapshots(db, [snapshotOf('order', { paidCents, askedAt, note })], { source: 'mother' });
      expect(collectedCentsOf(db, 'order')).toBe(1000);
    }
  });
});

describe('an order with a line of a kind that this till does not know', () => {
  const told = (totalCents: number, facts: object) => {
    const line = { ...lineOf('new', { unitPriceCents: 300 }), vatRate: 10, orderId: 'order', modifiers: [], ...facts };
    return toSnapshot({ ...listedOrder('order', { totalCents }), items: [line as never] }, '2026-03-01T20:00:01.000Z');
  };
  beforeEach(() => {
    for (const level of ['warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  });

  it.each([{ type: 'deposit' }, { status: 'plated' }])('is shown as far as it can be: %j', (facts) => {
    expect(applyOrderSnapshots(db, [told(300, facts)]).applied).toEqual(['order']);
    expect(orderTotals(db, 'order').totalCents).toBe(300);
  });

  it('stays as it was when its bill would be another, and holds up no other order', () => {
    addOrder(db, 'order', { note: 'before' });
    const others = snapshotOf('other');
    expect(applyOrderSnapshots(db, [told(0, { status: 'voided' }), others])).toEqual({
      applied: ['other'],
      skipped: ['order'],
    });
    expect(readOrder(db, 'order')?.note).toBe('before');
  });

  it('is written anew when an earlier version has stored what can’t be read', () => {
    addOrder(db, 'order');
    addItem(db, 'order', 'old');
    db.run(`UPDATE work_order_item SET type = 'deposit'`);
    expect(applyOrderSnapshots(db, [snapshotOf('order', { items: [lineOf('old')] })]).applied).toEqual(['order']);
    expect(lineIds()).toEqual(['old']);
  });
});
