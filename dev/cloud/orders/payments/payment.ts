import type { CloudContext } from '../../context';
import { invoicePayment } from '../../documents/invoice';
import { refusal } from '../../refusal';
import { collectedOf, grossOf, isLive, isMoney, sumOf, totalOf } from '../bill';
import { paidPiecesOf, requireQuantity } from '../lines/line';
import { linesOf } from '../lines/order-lines';
import { keepOrder, openOrderOf, refuseOrder } from '../order';
import { requestReceipt } from '../receipts/request';
import type { OrderLineRecord, PaymentRecord } from '../records';
import { linesOfAmount, linesOfPieces } from './payment-lines';
import { customerOfPayment } from './paying-customer';
import { refusePayment, type RecordPayment } from './payment-input';

export function recordPayment(input: RecordPayment, context: CloudContext): PaymentRecord {
  const { state, clock, nextInstant } = context;
  const [known] = state.payments.where('idempotencyKey', input.idempotencyKey);
  if (known?.orderId === input.orderId) return known;
  const id = input.id ?? clock.newId();
  if (known || state.payments.get(id)) throw refusePayment('payment_id_taken');

  const order = openOrderOf(context, input);
  const customer = customerOfPayment(context, input);
  const lines = linesOf(state, order.id);
  const earlier = state.payments.where('orderId', order.id).filter(isMoney);
  const pieces = piecesOf(context, lines, input);
  const amountCents = amountOf(input, pieces, totalOf(lines) - collectedOf(earlier));
  const payment = state.payments.put({
    id,
    orderId: order.id,
    locationId: order.locationId,
    idempotencyKey: input.idempotencyKey,
    mode: input.mode,
    status: input.method === 'fatturaASeguire' || input.method === 'voucher' ? 'deferred' : 'completed',
    method: input.method,
    emissionType: input.emissionType,
    amountCents,
    splitParts: input.splitParts ?? null,
    partsCovered: input.partsCovered ?? null,
    createdAt: nextInstant(),
    lines: input.mode === 'items' ? linesOfPieces(pieces, lines) : linesOfAmount(amountCents, lines, earlier),
  });
  // The goods that go with a delivery note are on the invoice that follows.
  if (payment.emissionType === 'receipt' && !input.deliveryNote) requestReceipt(context, payment, input, customer);
  invoicePayment(context, payment, input, customer);
  keepOrder(context, order);
  return payment;
}

/** The lines that a guest pays for, each with as many pieces as they pay. */
function piecesOf({ state }: CloudContext, lines: readonly OrderLineRecord[], { items }: RecordPayment) {
  const picks = new Map<string, number>();
  for (const { orderItemId, quantity } of items ?? []) {
    picks.set(orderItemId, (picks.get(orderItemId) ?? 0) + requireQuantity(quantity));
  }
  return [...picks].map(([id, quantity]) => {
    const line = lines.find((candidate) => candidate.id === id);
    if (!line || !isLive(line)) throw refuseOrder('order_item_not_found');
    if (quantity > line.quantity - paidPiecesOf(state, line)) throw refuseOrder('item_already_paid');
    return { ...line, quantity };
  });
}

const badPayment = (message: string) => refusal('BAD_REQUEST', undefined, { message });

function amountOf(
  { mode, amountCents, chargedAmountCents, splitParts, partsCovered }: RecordPayment,
  pieces: readonly OrderLineRecord[],
  due: number,
): number {
  if (mode === 'equal_split' && (!splitParts || !partsCovered || partsCovered < 1 || partsCovered > splitParts)) {
    throw badPayment(`${partsCovered} of ${splitParts} parts`);
  }
  const asked = {
    // Somebody may have ordered more since the guest paid: what was charged stands, and the rest stays due.
    full: chargedAmountCents ?? due,
    items: sumOf(pieces.map(grossOf)),
    custom: amountCents ?? 0,
    equal_split: amountCents ?? 0,
  }[mode];
  if (chargedAmountCents != null && chargedAmountCents !== asked) throw refusePayment('charged_amount_mismatch');
  if (asked < 0 || (asked === 0 && due !== 0)) throw badPayment(`A payment of ${asked} cents`);
  if (asked > due) throw refusePayment('charged_amount_exceeds_residual');
  return asked;
}
