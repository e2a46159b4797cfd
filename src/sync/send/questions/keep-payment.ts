import type { RecordPaymentInput } from '../../../domain/payments/checkout/record-payment-input';
import type { LocalDb } from '../../../store/local-db';
import { readOrder } from '../../../store/orders/work-order';
import { readLocalPayment } from '../../../store/payments/local-payment';
import { newId } from '../../../platform/random/new-id';
import { openOrderForMoney } from '../../gestures/order/order-for-money';
import { doCloseOrder } from '../../gestures/order/order-life';
import { recordPaymentCommand } from '../../outbox/commands/order-commands';
import { discardFlaggedAs, keepFlaggedPayment } from '../../outbox/queue/command-moves';
import { PAYMENT_KEPT_RULE } from '../../outbox/queue/command-state';
import { enqueue } from '../../outbox/queue/enqueue';
import type { QueuedCommand } from '../../outbox/queue/queued-command';
import { asPlainAmount } from '../refusals/mending/as-plain-amount';

/** The order takes nothing any more, or was never there. */
const NEEDS_OWN_ORDER: ReadonlySet<string | null> = new Set(['order_not_open', 'order_not_found', 'payment_id_taken']);

/** The house keeps the money: its order's bill grows by what is too much, or else it is recorded on an order of its own. */
export const keepPayment = (db: LocalDb, command: QueuedCommand, rule: string | null): void =>
  db.transaction(() => {
    const input = JSON.parse(command.variables) as RecordPaymentInput;
    if (NEEDS_OWN_ORDER.has(rule)) moveToOwnOrder(db, command, input, rule === 'payment_id_taken');
    else keepFlaggedPayment(db, command.id, asPlainAmount({ ...input }) ?? input);
  });

function moveToOwnOrder(db: LocalDb, command: QueuedCommand, input: RecordPaymentInput, isIdTaken: boolean): void {
  const { idempotencyKey: paymentId, locationId } = input;
  const payment = readLocalPayment(db, paymentId);
  const amountCents = input.chargedAmountCents ?? payment?.amountCents ?? input.amountCents ?? 0;
  const channel = readOrder(db, input.orderId)?.channel;
  const orderId = openOrderForMoney(db, { locationId, channel }, amountCents, payment?.lines ?? []);

  discardFlaggedAs(db, command.id, PAYMENT_KEPT_RULE);
  // It is the same payment, and would count as given up beside itself.
  db.run(`UPDATE outbox_command SET variables = json_remove(variables, '$.idempotencyKey') WHERE id = ?`, [command.id]);
  const key = isIdTaken ? newId() : paymentId;
  const { items: _items, splitParts: _parts, partsCovered: _covered, amountCents: _amount, ...rest } = input;
  const variables = {
    ...rest,
    id: key,
    idempotencyKey: key,
    orderId,
    mode: 'full',
    chargedAmountCents: amountCents,
  } as const;
  enqueue(db, recordPaymentCommand({ variables, occurredAt: command.occurredAt }));
  db.run(
    `UPDATE local_payment SET id = ?, order_id = ?, refused_rule = NULL, refused_at = NULL, refused_command_id = NULL
      WHERE id = ?`,
    [key, orderId, paymentId],
  );
  doCloseOrder(db, orderId);
}
