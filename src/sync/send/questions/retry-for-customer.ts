import { parseJson } from '../../../domain/json';
import type { RecordPaymentInput } from '../../../domain/payments/checkout/record-payment-input';
import type { LocalDb } from '../../../store/local-db';
import { readOrder } from '../../../store/orders/work-order';
import { reviseUnsent } from '../../outbox/queue/command-moves';
import type { QueuedCommand } from '../../outbox/queue/queued-command';

/** Somebody has chosen another customer for the order since the cloud refused the payment's own: it goes on with that one. */
export function takeCustomerOfOrder(
  db: LocalDb,
  { id, kind, variables }: Pick<QueuedCommand, 'id' | 'kind' | 'variables'>,
): void {
  const input = kind === 'recordPayment' ? (parseJson(variables) as RecordPaymentInput | undefined) : undefined;
  const customerId = input && readOrder(db, input.orderId)?.customerId;
  if (customerId && customerId !== input.customerId) reviseUnsent(db, id, { ...input, customerId });
}
