import { expect, it } from 'vitest';
import { newTillDb } from '../store/orders/order-fixtures';
import { markPaymentRefused } from '../store/payments/local-payment';
import { takePayment } from '../store/payments/payment-fixtures';
import { queued } from '../sync/outbox/queue/outbox-fixture';
import { issueBadgeCount, readOpenIssues } from './open-issues';

it('counts once what a person looks into once', () => {
  const db = newTillDb();
  expect(issueBadgeCount(db)).toBe(0);
  takePayment(db, 'cash');
  const refused = queued(db, 'order', { kind: 'recordPayment', state: 'flagged' });
  markPaymentRefused(db, 'cash', 'payment_id_taken', refused, '2026-03-01T21:00:00.000Z');
  queued(db, 'order', { state: 'flagged' });
  for (const id of ['first try', 'second try']) {
    db.run(
      `INSERT INTO card_tx (id, pos_id, kind, amount_cents, order_id, state, started_at, updated_at)
        VALUES (?, 'pos', 'payment', 1000, 'order', 'unknown', '', '')`,
      [id],
    );
  }
  expect(readOpenIssues(db)).toEqual([
    { title: 'Comando fermo', count: 1 },
    { title: 'Carta in sospeso', count: 1 },
    { title: 'Incasso rifiutato', count: 1 },
  ]);
  expect(issueBadgeCount(db)).toBe(3);
});
