import { describe, expect, it } from 'vitest';
import type { LocalDb } from '../local-db';
import { markPaymentSynced } from '../payments/local-payment';
import { takePayment } from '../payments/payment-fixtures';
import { SETTING_KEYS } from '../settings/setting-keys';
import { readSetting, writeSetting } from '../settings/settings';
import { addItem, addOrder, newTillDb } from './order-fixtures';
import { CLOSED_ORDER_RETENTION_MS, pruneClosedOrders, removeArchivedCanceledOrders } from './order-removal';

const NOW = Date.parse('2026-03-20T12:00:00.000Z');
const CUTOFF = new Date(NOW - CLOSED_ORDER_RETENTION_MS).toISOString();
const OLD = '2026-03-12T12:00:00.000Z';

function addCommand(db: LocalDb, orderId: string, state: string): void {
  db.run(
    `INSERT INTO outbox_command (id, kind, order_id, variables, occurred_at, state, updated_at)
      VALUES (?, 'closeOrder', ?, '{}', '', ?, '')`,
    [`${orderId} ${state}`, orderId, state],
  );
}

function addCharge(db: LocalDb, id: string, facts: Record<string, string | null>): void {
  const { orderId = null, state = 'approved', kind = 'payment', reversalOf = null, paymentId = null } = facts;
  db.run(
    `INSERT INTO card_tx (id, pos_id, kind, reversal_of, order_id, amount_cents, state, started_at, updated_at, payment_id)
      VALUES (?, 'pos', ?, ?, ?, 100, ?, '', '', ?)`,
    [id, kind, reversalOf, orderId, state, paymentId],
  );
}

function addPayment(db: LocalDb, id: string, orderId: string, cardTxId: string | null = null): void {
  takePayment(db, id, { orderId, cardTxId });
  markPaymentSynced(db, id, `server ${id}`, OLD);
}

const ids = (db: LocalDb, table: string) => db.all(`SELECT id FROM ${table} ORDER BY id`).map(({ id }) => id);

describe('pruning', () => {
  it.each<[string, boolean, (db: LocalDb) => void]>([
    ['closed and settled', true, (db) => addCommand(db, 'order', 'done')],
    ['discarded by the cloud', true, (db) => addOrder(db, 'order', { status: 'discarded', localUpdatedAt: OLD })],
    ['still open', false, (db) => addOrder(db, 'order', { localUpdatedAt: OLD })],
    [
      'a week old to the millisecond',
      false,
      (db) => addOrder(db, 'order', { status: 'closed', localUpdatedAt: CUTOFF }),
    ],
    ['with a command to send', false, (db) => addCommand(db, 'order', 'flagged')],
    ['with a payment that the cloud does not know', false, (db) => takePayment(db, 'payment')],
    [
      'with a charge of unknown outcome',
      false,
      (db) => addCharge(db, 'charge', { orderId: 'order', state: 'unknown' }),
    ],
  ])('an order %s: %s', (_what, goes, arrange) => {
    const db = newTillDb();
    addOrder(db, 'order', { status: 'closed', localUpdatedAt: OLD });
    addItem(db, 'order', 'pizza');
    arrange(db);
    expect(pruneClosedOrders(db, NOW)).toBe(goes ? 1 : 0);
    expect(ids(db, 'work_order_item')).toEqual(goes ? [] : ['pizza']);
  });

  it('takes the payments and their charges along, and leaves those of others', () => {
    const db = newTillDb();
    addOrder(db, 'order', { status: 'closed', localUpdatedAt: OLD });
    addOrder(db, 'open');
    addCharge(db, 'declined', { orderId: 'order', state: 'declined' });
    addCharge(db, 'open charge', { orderId: 'open' });
    addCharge(db, 'named', { orderId: 'order' });
    addCharge(db, 'same id', { orderId: 'order' });
    addCharge(db, 'names', { orderId: 'order', paymentId: 'by payment' });
    addCharge(db, 'reversal', { kind: 'reversal', reversalOf: 'names' });
    addPayment(db, 'by charge', 'order', 'named');
    addPayment(db, 'same id', 'order');
    addPayment(db, 'by payment', 'order');
    addPayment(db, 'other', 'open', 'open charge');
    writeSetting(db, SETTING_KEYS.unregisteredCardAfterRowid, '5');

    expect(pruneClosedOrders(db, NOW)).toBe(1);
    expect(ids(db, 'card_tx')).toEqual(['declined', 'open charge']);
    expect(ids(db, 'local_payment')).toEqual(['other']);
    // The next charge gets the row number 3, and must not be taken for one already looked at.
    expect(readSetting(db, SETTING_KEYS.unregisteredCardAfterRowid)).toBe('2');
  });

  it('leaves what is beyond its limit for the next time', () => {
    const db = newTillDb();
    for (const id of ['a', 'b', 'c']) addOrder(db, id, { status: 'canceled', localUpdatedAt: OLD });
    expect([pruneClosedOrders(db, NOW, 2), pruneClosedOrders(db, NOW, 2), pruneClosedOrders(db, NOW, 2)]).toEqual([
      2, 1, 0,
    ]);
  });
});

it('removes an archived order only when it was canceled and nothing of it is to be sent', () => {
  const db = newTillDb();
  addOrder(db, 'canceled', { status: 'canceled' });
  addOrder(db, 'closed', { status: 'closed' });
  addOrder(db, 'unsent', { status: 'canceled' });
  addCommand(db, 'canceled', 'discarded');
  addCommand(db, 'unsent', 'pending');
  db.run(`INSERT INTO server_order_payments VALUES ('canceled', '[]', ''), ('closed', '[]', '')`);

  expect(removeArchivedCanceledOrders(db, ['canceled', 'closed', 'unsent', 'nobody'])).toBe(1);
  expect(ids(db, 'work_order')).toEqual(['closed', 'unsent']);
  expect(db.all('SELECT order_id FROM server_order_payments')).toEqual([{ order_id: 'closed' }]);
});
