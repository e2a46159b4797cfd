import type { RecordPaymentInput } from '../../domain/payments/checkout/record-payment-input';
import type { LocalDb } from '../local-db';
import { recordLocalPayment, type TakenPayment } from './local-payment';
import type { ServerOrderPayment } from './server-payments';

/** Small payments for tests: 10 euros in cash, unless a test says otherwise. */
export function takePayment(
  db: LocalDb,
  id: string,
  facts: Partial<TakenPayment> = {},
  at = '2026-03-01T21:00:00.000Z',
) {
  const payment: TakenPayment = {
    id,
    orderId: 'order',
    locationId: 'trattoria',
    amountCents: 1000,
    method: 'cash',
    emissionType: 'receipt',
    customerId: null,
    cardTxId: null,
    lines: null,
    ...facts,
  };
  return recordLocalPayment(db, payment, at);
}

export function queuePayment(
  db: LocalDb,
  id: string,
  facts: Partial<RecordPaymentInput> = {},
  state = 'pending',
): void {
  const input = { idempotencyKey: id, mode: 'full', method: 'cash', emissionType: 'receipt', ...facts };
  db.run(
    `INSERT INTO outbox_command (id, kind, order_id, variables, occurred_at, state, updated_at)
      VALUES (?, 'recordPayment', 'order', ?, '2026-03-01T21:00:00.000Z', ?, '')`,
    [`command ${id}`, JSON.stringify(input), state],
  );
}

export const listedPayment = (id: string, facts: Partial<ServerOrderPayment> = {}): ServerOrderPayment => ({
  id,
  idempotencyKey: null,
  mode: 'full',
  status: 'completed',
  method: 'cash',
  amountCents: 1000,
  splitParts: null,
  partsCovered: null,
  createdAt: '2026-03-01T20:00:00.000Z',
  emissionType: 'receipt',
  items: [],
  ...facts,
});
