import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../store/local-db';
import { recordDivergence } from '../store/orders/divergence';
import { addOrder, newTillDb } from '../store/orders/order-fixtures';
import { markPaymentRefused, markPaymentSynced } from '../store/payments/local-payment';
import { takePayment } from '../store/payments/payment-fixtures';
import { writeSessionChoice } from '../store/settings/session-choice';
import { writeSetting } from '../store/settings/settings';
import { queued } from '../sync/outbox/queue/outbox-fixture';
import { collectIssues, markReported } from './collect-issues';
import { issueTitle } from './issue-title';
import { issueBadgeCount, serverOpenIssuesKey } from './open-issues';
import { forgetSettledIssues, nextSettlingBatch, startSettlingIssues } from './settling-issues';

const AT = '2026-03-01T21:00:00.000Z';

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order', { displayNumber: '12' });
});

function charge(id: string, facts: Record<string, string | null> = {}): void {
  const { kind, reason, paymentId } = { kind: 'payment', reason: null, paymentId: null, ...facts };
  db.run(
    `INSERT INTO card_tx (id, pos_id, kind, amount_cents, order_id, state, unknown_reason, payment_id, started_at, updated_at)
      VALUES (?, 'pos', ?, 1000, 'order', 'unknown', ?, ?, ?, '')`,
    [id, kind!, reason!, paymentId!, AT],
  );
}

function unconfirmed(kind: string, error: string | null = null): void {
  db.run(
    `INSERT INTO print_ledger (id, kind, subject_id, status, amount_cents, payload, error, job_at, created_at, updated_at)
      VALUES (?, ?, 'subject', 'needs_check', 1000, '{}', ?, ?, '', '')`,
    [kind, kind, error, AT],
  );
}

function refusePayment(cardTxId: string | null = null): string {
  takePayment(db, 'paid', { cardTxId });
  const command = queued(db, 'order', { kind: 'recordPayment', state: 'flagged', rule: 'payment_id_taken' });
  markPaymentRefused(db, 'paid', 'payment_id_taken', command, AT);
  return command;
}

const told = () =>
  collectIssues(db).map((issue) => [
    issueTitle(issue),
    issue.code,
    issue.params.map(({ key, value }) => `${key} ${value}`).join(', '),
  ]);

it.each<[what: string, happens: () => void, issues: ReturnType<typeof told>]>([
  [
    'a refused gesture',
    () => queued(db, 'order', { state: 'flagged', rule: 'invalid_quantity' }),
    [['Comando rifiutato', 'invalid_quantity', 'command addOrderItem, orderNumber 12']],
  ],
  [
    'a gesture that can’t leave',
    () => queued(db, 'gone', { state: 'flagged' }),
    [['Comando fermo', 'command_unsendable', 'command addOrderItem']],
  ],
  [
    'a receipt on paper that the cloud doesn’t take',
    () => queued(db, null, { kind: 'recordPrintedReceipt', state: 'flagged', rule: 'command_retries_exhausted' }),
    [['Comando rifiutato', 'fiscal_receipt_not_recorded', 'command recordPrintedReceipt']],
  ],
  [
    'a receipt of which the cloud has other numbers',
    () => {
      takePayment(db, 'cash');
      queued(db, 'cash', { kind: 'recordPrintedReceipt', state: 'flagged', rule: 'receipt_fiscal_numbers_conflict' });
    },
    [
      [
        'Comando rifiutato',
        'receipt_fiscal_numbers_conflict',
        'command recordPrintedReceipt, amount €10,00, orderNumber 12',
      ],
    ],
  ],
  [
    'the same that was printed for another till',
    () => {
      unconfirmed('receipt');
      db.run(`UPDATE print_ledger SET status = 'completed'`);
      queued(db, 'subject', {
        kind: 'recordPrintedReceipt',
        state: 'flagged',
        rule: 'receipt_fiscal_numbers_conflict',
      });
    },
    [['Comando rifiutato', 'receipt_fiscal_numbers_conflict', 'command recordPrintedReceipt, amount €10,00']],
  ],
  [
    'a payment that the cloud refused, once',
    () => refusePayment('charge'),
    [
      [
        'Comando rifiutato',
        'payment_charged_not_recorded',
        'amount €10,00, method cash, orderId order, orderNumber 12, till Cassa',
      ],
    ],
  ],
  [
    'two tries to charge an order, once',
    () => ['first', 'second'].forEach((id) => charge(id, { reason: 'connection_lost' })),
    [['Carta in sospeso', 'card_connection_lost', 'amount €10,00, orderId order, orderNumber 12, till Cassa']],
  ],
  [
    'a card that has paid, without a payment that says so',
    () => {
      charge('charge');
      db.run(`UPDATE card_tx SET state = 'approved'`);
    },
    [['Carta in sospeso', 'payment_charged_not_recorded', 'amount €10,00, orderId order, orderNumber 12, till Cassa']],
  ],
  [
    'a refund that may have gone through',
    () => charge('back', { kind: 'reversal', reason: 'connection_lost' }),
    [['Carta in sospeso', 'card_reversal_outcome_unknown', 'amount €10,00, orderId order, orderNumber 12, till Cassa']],
  ],
  [
    'a receipt that may be on paper',
    () => unconfirmed('receipt', 'interrupted_at_shutdown'),
    [['Da verificare', 'app_closed_while_printing', 'document receipt, paymentId subject, amount €10,00']],
  ],
  [
    'a sheet for the kitchen, which nobody pays',
    () => unconfirmed('course'),
    [['Da verificare', 'print_outcome_unknown', 'document course, amount €10,00']],
  ],
  [
    'a bill that adds up differently',
    () => recordDivergence(db, 'order', 1400, 1250),
    [['I totali non coincidono', 'totals_diverge', 'deviceTotal €14,00, serverTotal €12,50, orderNumber 12']],
  ],
])('tells the office of %s', (_what, happens, issues) => {
  happens();
  expect(told()).toEqual(issues);
  expect(issueBadgeCount(db)).toBe(1);
});

it('knows an issue by the same id until it is over, also one from before it was known by its order', () => {
  recordDivergence(db, 'order', 1400, 1250);
  db.run(`INSERT INTO device_issue (id, source, source_key, first_seen_at, reported_at)
    SELECT 'old', 'divergence', id, '', 'long ago' FROM divergence`);
  charge('charge');
  const [card] = collectIssues(db).filter(({ kind }) => kind === 'card_unresolved');
  expect(collectIssues(db)).toMatchObject([{ id: card!.id }, { id: 'old', reportedAt: 'long ago' }]);

  db.run(`UPDATE card_tx SET state = 'approved'`);
  expect(startSettlingIssues(db)).toBe(1);
  charge('another');
  expect(collectIssues(db).map(({ id }) => id)).not.toContain(card!.id);
});

it('closes the issue of a payment that was recorded after all, and of no other', () => {
  refusePayment();
  queued(db, 'order', { state: 'discarded', rule: 'command_auto_discarded' });
  const payment = collectIssues(db).find(({ code }) => code === 'payment_not_recorded')!;
  expect(startSettlingIssues(db)).toBe(0);
  markPaymentSynced(db, 'paid', 'server', AT);
  expect(startSettlingIssues(db)).toBe(1);

  expect(nextSettlingBatch(db, null, 200)).toBeNull();
  expect(nextSettlingBatch(db, 'till', 200)).toEqual({ terminalId: 'till', ids: [payment.id] });
  forgetSettledIssues(db, [payment.id]);
  expect(nextSettlingBatch(db, 'till', 200)).toBeNull();
});

it('counts what the cloud holds open and what it hasn’t heard of', () => {
  writeSessionChoice(db, { locationId: 'trattoria', terminalId: 'till', menuId: 'menu' });
  queued(db, 'order', { state: 'flagged' });
  charge('of a recorded payment', { paymentId: 'paid' });
  expect(issueBadgeCount(db)).toBe(1);
  const reported = collectIssues(db).map(({ id }) => id);
  markReported(db, reported, AT, 'till');
  writeSetting(db, serverOpenIssuesKey(db)!, '3');
  expect(issueBadgeCount(db)).toBe(3);
  queued(db, 'order', { state: 'flagged' });
  expect(issueBadgeCount(db)).toBe(4);
});
