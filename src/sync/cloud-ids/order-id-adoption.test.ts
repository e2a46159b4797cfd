import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder, resolveOrderId } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { collectedCentsOf } from '../../store/payments/collected-money';
import { takePayment } from '../../store/payments/payment-fixtures';
import { queued } from '../outbox/queue/outbox-fixture';
import { readCommand } from '../outbox/queue/outbox-queries';
import { subscribeOrdersTouched } from '../outbox/orders-touched';
import { adoptionFor, adoptServerOrderId, mergeOrderInto } from './order-id-adoption';

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'till-id');
  addItem(db, 'till-id', 'pizza');
});

const adopt = (how: typeof adoptServerOrderId) => db.transaction(() => how(db, 'till-id', 'cloud-id'));

it.each([
  { lane: null, answered: 'cloud-id', kind: 'none' },
  { lane: 'till-id', answered: 'till-id', kind: 'none' },
  { lane: 'till-id', answered: 'cloud-id', kind: 'rename' },
  { lane: 'till-id', answered: 'other', kind: 'collision' },
])('an answer about $answered to a command of $lane: $kind', ({ lane, answered, kind }) => {
  addOrder(db, 'other');
  expect(adoptionFor(db, lane, answered)).toEqual({ kind, ...(kind !== 'none' && { from: lane, to: answered }) });
});

it.each([
  { how: adoptServerOrderId, known: false },
  { how: mergeOrderInto, known: true },
])('$how.name takes along everything that names the order, its money first of all', ({ how, known }) => {
  if (known) addOrder(db, 'cloud-id');
  takePayment(db, 'payment', { orderId: 'till-id' });
  db.run(`INSERT INTO card_tx (id, pos_id, kind, order_id, amount_cents, state, started_at, updated_at)
    VALUES ('charge', 'pos', 'payment', 'till-id', 1000, 'approved', '', '')`);
  db.run(`INSERT INTO divergence VALUES ('divergence', 'till-id', 1, 2, '')`);
  db.run(`INSERT INTO device_issue (id, source, source_key, first_seen_at) VALUES
    ('card', 'card', 'till-id', ''), ('old', 'divergence', 'till-id', ''), ('new', 'divergence', 'cloud-id', '')`);
  const commands = [
    queued(db, 'till-id', { kind: 'createOrder', state: 'done', variables: { id: 'till-id' } }),
    queued(db, 'till-id', { kind: 'addOrderItem', variables: { id: 'pizza', orderId: 'till-id' } }),
    queued(db, 'till-id', { kind: 'updateOrderItem', variables: { id: 'pizza', quantity: 2 } }),
    queued(db, 'next-order', { kind: 'createOrder', variables: { id: 'next-order' }, waitsForLane: 'till-id' }),
  ];

  adopt(how);
  expect(readOrder(db, 'till-id')).toBeNull();
  expect(resolveOrderId(db, 'till-id')).toBe('cloud-id');
  expect(readItems(db, 'cloud-id').map(({ id }) => id)).toEqual(['pizza']);
  expect(collectedCentsOf(db, 'cloud-id')).toBe(1000);
  for (const table of ['card_tx', 'divergence']) {
    expect(db.all(`SELECT order_id FROM ${table}`)).toEqual([{ order_id: 'cloud-id' }]);
  }
  expect(db.all('SELECT id, source_key AS about FROM device_issue ORDER BY id')).toEqual([
    { id: 'card', about: 'cloud-id' },
    { id: 'new', about: 'cloud-id' },
    { id: 'old', about: 'till-id' },
  ]);
  expect(commands.map((id) => readCommand(db, id)!).map(({ orderId, variables }) => [orderId, variables])).toEqual([
    ['cloud-id', '{"id":"cloud-id"}'],
    ['cloud-id', '{"id":"pizza","orderId":"cloud-id"}'],
    ['cloud-id', '{"id":"pizza","quantity":2}'],
    ['next-order', '{"id":"next-order"}'],
  ]);
  expect(db.all('SELECT DISTINCT waits_for_lane AS lane FROM outbox_command ORDER BY 1')).toEqual([
    { lane: null },
    { lane: 'cloud-id' },
  ]);
});

it('tells the handhelds of the new id', () => {
  const touched: string[][] = [];
  const stop = subscribeOrdersTouched((ids) => void touched.push(ids));
  adopt(adoptServerOrderId);
  stop();
  expect(touched).toEqual([['cloud-id']]);
});

it.each([
  { status: 'fired', covers: ['there'] },
  { status: 'deleted', covers: ['here', 'there'] },
] as const)('counts the guests of two merged orders once, when the other has a $status cover', ({ status, covers }) => {
  addOrder(db, 'cloud-id');
  addItem(db, 'till-id', 'here', { type: 'cover' });
  addItem(db, 'cloud-id', 'there', { type: 'cover', status });
  adopt(mergeOrderInto);
  const lines = readItems(db, 'cloud-id');
  expect(lines.filter(({ type }) => type === 'cover').map(({ id }) => id)).toEqual(covers);
});

/** They say what the cloud said about an order, and name it as the cloud does. */
const IN_THE_CLOUDS_WORDS = ['server_order_payments', 'server_order_snapshot'];

const columnsOf = (table: string) =>
  db.all<{ name: string; type: string; notnull: number }>(`SELECT name, type, "notnull" FROM pragma_table_info(?)`, [
    table,
  ]);

/** A row about the order, with something in every column that wants it. */
function addRowAbout(orderId: string, table: string): void {
  const columns = columnsOf(table).filter(({ name, notnull }) => name === 'order_id' || notnull);
  const cells = columns.map(({ name, type }) => (name === 'order_id' ? orderId : type === 'INTEGER' ? 1 : '{}'));
  db.run(`INSERT INTO ${table} (${columns.map(({ name }) => name)}) VALUES (${columns.map(() => '?')})`, cells);
}

it.each([{ how: adoptServerOrderId }, { how: mergeOrderInto }])(
  '$how.name leaves nothing behind under the old id, in whatever table',
  ({ how }) => {
    if (how === mergeOrderInto) addOrder(db, 'cloud-id');
    const tables = db
      .all<{ name: string }>(`SELECT name FROM sqlite_schema WHERE type = 'table'`)
      .map(({ name }) => name)
      .filter((name) => columnsOf(name).some((column) => column.name === 'order_id'))
      .filter((name) => !IN_THE_CLOUDS_WORDS.includes(name));
    expect(tables).toContain('local_payment');
    for (const table of tables) addRowAbout('till-id', table);
    adopt(how);
    const isBehind = (table: string) => db.all(`SELECT 1 FROM ${table} WHERE order_id = 'till-id'`).length > 0;
    expect(tables.filter(isBehind)).toEqual([]);
  },
);
