import { PosOrderDocument } from '../../../../api/operations/orders/orders';
import type { RecordPaymentInput } from '../../../../domain/payments/checkout/record-payment-input';
import type { LocalDb } from '../../../../store/local-db';
import { orderTotalsOf } from '../../../../store/orders/order-totals';
import { OPEN_ORDER_STATUS } from '../../../../store/orders/work-order';
import { readItems } from '../../../../store/orders/work-order-item';
import { readLocalPayment } from '../../../../store/payments/local-payment';
import { PAYMENT_KEPT_RULE } from '../../../outbox/queue/command-state';
import { queuedInLane, ruleOfCommand } from '../../../outbox/queue/outbox-queries';
import type { Sending } from '../../command-sender';
import { addDifference, soldLines } from './add-difference';

/**
 * A colleague took a dish off or gave a discount after the guests had paid here, or the office lowered a price. The money is
 * in the drawer and on the receipt, so what is missing comes onto the bill. False when the guests have paid twice instead, or
 * nothing can be added any more: a person decides that, and may have said already that the house keeps the money.
 */
export async function fitBill({ sender, db, command }: Sending): Promise<boolean> {
  const input = JSON.parse(command.variables) as RecordPaymentInput;
  const { orderId, locationId, chargedAmountCents, amountCents } = input;
  const { order } = await sender.execute(
    PosOrderDocument,
    { id: orderId, locationId },
    { timeoutMs: sender.timeoutMs },
  );
  if (order?.status !== OPEN_ORDER_STATUS) return false;

  const paidCents = chargedAmountCents ?? amountCents ?? 0;
  const missingCents = paidCents - (order.totalCents - order.paidCents);
  if (missingCents <= 0) return true;
  const isKept = ruleOfCommand(db, command.id) === PAYMENT_KEPT_RULE;
  if (!isKept && missingCents > billAsPaidHere(db, command.orderId!) - order.totalCents) return false;

  const payment = readLocalPayment(db, input.idempotencyKey);
  const paidFor = payment?.lines ?? soldLines(readItems(db, order.id));
  await addDifference({ sender, db }, order, { missingCents, locationId, paidFor, key: input.idempotencyKey });
  return true;
}

/** What the bill came to for whoever paid here: what was ordered since the payment has yet to leave. */
function billAsPaidHere(db: LocalDb, orderId: string): number {
  const later = new Set(
    queuedInLane(db, orderId).map(({ variables }) => (JSON.parse(variables) as { id?: string }).id),
  );
  return orderTotalsOf(readItems(db, orderId).filter(({ id, parentId }) => !later.has(parentId ?? id))).totalCents;
}
