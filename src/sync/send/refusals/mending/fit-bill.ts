import { serverAnswered } from '../../../../api/graphql-executor';
import { AddFreeOrderItemDocument, PosOrderDocument, type ServerOrder } from '../../../../api/operations/orders/orders';
import { allocateCents } from '../../../../domain/money/cents';
import { isLive } from '../../../../domain/order-lines/order-item';
import type { RecordPaymentInput } from '../../../../domain/payments/checkout/record-payment-input';
import { log } from '../../../../platform/log';
import type { LocalDb } from '../../../../store/local-db';
import { orderTotalsOf } from '../../../../store/orders/order-totals';
import { OPEN_ORDER_STATUS } from '../../../../store/orders/work-order';
import { readItems } from '../../../../store/orders/work-order-item';
import { readLocalPayment } from '../../../../store/payments/local-payment';
import { siblingId } from '../../../cloud-ids/sibling-id';
import { PAYMENT_KEPT_RULE } from '../../../outbox/queue/command-state';
import { queuedInLane, ruleOfCommand } from '../../../outbox/queue/outbox-queries';
import type { Sending } from '../../command-sender';
import { paymentKeyOf } from '../../payment-key';
import { refusedRuleOf } from '../refused-rule';
import { vatRateInstead } from './vat-rate-instead';

export const DIFFERENCE_NAME = 'Differenza di conto';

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

  const rates = paidByRate(db, command.variables, order);
  const shares = allocateCents(missingCents, [...rates.values()]);
  const taken = new Set(order.items.map(({ id }) => id));
  for (const [place, vatRate] of [...rates.keys()].entries()) {
    if (shares[place] === 0) continue;
    const id = freeIdFor(input.idempotencyKey, taken);
    taken.add(id);
    const line = { id, orderId, locationId, name: DIFFERENCE_NAME, unitPriceCents: shares[place]!, quantity: 1 };
    log.warn('sync: il conto è più basso di quanto incassato, si aggiunge la differenza', line);
    const add = (rate: number) =>
      sender.execute(
        AddFreeOrderItemDocument,
        { input: { ...line, vatRate: rate } },
        { headers: { 'x-command-id': id } },
      );
    await add(vatRate).catch((error: unknown) => {
      const isRateGone = serverAnswered(error) && refusedRuleOf(error) === 'free_item_vat_rate_invalid';
      const instead = isRateGone ? vatRateInstead(db, locationId, vatRate, id) : null;
      if (instead === null) throw error;
      return add(instead);
    });
  }
  return true;
}

/** What the bill came to for whoever paid here: what was ordered since the payment has yet to leave. */
function billAsPaidHere(db: LocalDb, orderId: string): number {
  const later = new Set(
    queuedInLane(db, orderId).map(({ variables }) => (JSON.parse(variables) as { id?: string }).id),
  );
  return orderTotalsOf(readItems(db, orderId).filter(({ id, parentId }) => !later.has(parentId ?? id))).totalCents;
}

/** How much more was paid at each VAT rate than the bill has there. */
function paidByRate(db: LocalDb, variables: string, order: ServerOrder): Map<number, number> {
  const paid = new Map<number, number>();
  const payment = readLocalPayment(db, paymentKeyOf(variables) ?? '');
  const count = (vatRate: number, cents: number) => paid.set(vatRate, (paid.get(vatRate) ?? 0) + cents);
  if (payment?.lines) for (const { vatRate, grossCents } of payment.lines) count(vatRate, grossCents);
  else
    for (const line of readItems(db, order.id).filter(isLive)) {
      count(line.vatRateBasisPoints, line.unitPriceCents * line.quantity);
    }
  const more = new Map(paid);
  for (const line of order.items.flatMap(({ modifiers, ...dish }) => [dish, ...modifiers]).filter(isLive)) {
    const vatRate = line.vatRate * 100;
    if (more.has(vatRate)) more.set(vatRate, more.get(vatRate)! - line.unitPriceCents * line.quantity);
  }
  const positive = (rates: Map<number, number>) => new Map([...rates].filter(([, cents]) => cents > 0));
  return positive(more).size > 0 ? positive(more) : positive(paid);
}

/** The same until the bill shows the line, so that one whose answer was lost isn't added twice. */
function freeIdFor(paymentId: string, taken: ReadonlySet<string>): string {
  for (let place = 1; place < 16; place++) {
    const id = siblingId(paymentId, place);
    if (!taken.has(id)) return id;
  }
  return siblingId(paymentId, 0);
}
