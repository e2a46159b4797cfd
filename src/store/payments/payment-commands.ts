import { parseJson } from '../../domain/json';
import type { RecordPaymentInput } from '../../domain/payments/checkout/record-payment-input';
import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';

/** A payment on its way to the cloud. */
export interface PaymentCommand {
  input: RecordPaymentInput;
  occurredAt: string;
  state: string;
}

/** In the order in which they were queued, those that a person gave up included. */
export const readPaymentCommands = (db: LocalDb, orderId: string): readonly PaymentCommand[] =>
  cachedRead(db, `payment-commands:${orderId}`, () =>
    db
      .all<{ variables: string; occurredAt: string; state: string }>(
        `SELECT variables, occurred_at AS occurredAt, state FROM outbox_command
          WHERE order_id = ? AND kind = 'recordPayment' ORDER BY seq`,
        [orderId],
      )
      .flatMap(({ variables, occurredAt, state }) => {
        const input = parseJson(variables);
        return isPayment(input) ? [{ input, occurredAt, state }] : [];
      }),
  );

function isPayment(input: unknown): input is RecordPaymentInput {
  const { idempotencyKey, mode } = (input ?? {}) as Record<string, unknown>;
  return typeof idempotencyKey === 'string' && typeof mode === 'string';
}
