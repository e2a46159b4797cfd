import type { PaymentMethod } from '../../../src/api/schema-enums';
import type { CloudContext } from '../context';
import { giftCardWith, refuseCard, statusOf } from '../vouchers/gift-card';
import { addLine } from './lines/line';
import type { OfOrder } from './order';
import { closeOrder, createOrder } from './order-life';
import { recordPayment } from './payments/payment';
import type { PaymentRecord } from './records';

export function payWithGiftCard(
  { code, amountCents, ...of }: OfOrder & { code: string; amountCents: number },
  context: CloudContext,
): PaymentRecord {
  const { state, clock, terminalId } = context;
  const card = giftCardWith(context, code);
  const status = statusOf(card, clock.now());
  if (status !== 'active') throw refuseCard(`gift_card_${status}`);
  if (!card.locationIds.includes(of.locationId)) throw refuseCard('gift_card_wrong_location');
  if (amountCents <= 0 || amountCents > card.balanceCents) throw refuseCard('gift_card_amount_invalid');
  state.giftCards.put({ ...card, balanceCents: card.balanceCents - amountCents });
  const payment = { method: 'giftCard', mode: 'custom', emissionType: 'receipt', amountCents, terminalId } as const;
  return recordPayment({ ...of, ...payment, idempotencyKey: clock.newId() }, context);
}

interface SellGiftCard {
  locationId: string;
  amountCents: number;
  method: PaymentMethod;
}

const VALID_FOR_MS = 365 * 24 * 60 * 60 * 1000;

/** The sale is an order of its own, paid and closed at once. Its receipts come when the card is spent. */
export function sellGiftCard({ locationId, amountCents, method }: SellGiftCard, context: CloudContext) {
  const { state, clock } = context;
  if (amountCents <= 0) throw refuseCard('gift_card_amount_invalid');
  const code = clock.newId().replaceAll('-', '').slice(0, 12).toUpperCase();
  const expiresAt = new Date(clock.now() + VALID_FOR_MS).toISOString();
  state.giftCards.put({ id: code, locationIds: [locationId], balanceCents: amountCents, expiresAt, revoked: false });

  const order = createOrder({ id: clock.newId(), locationId, channel: 'takeaway', people: 0 }, context);
  addLine(context, order, { id: clock.newId(), type: 'gift_card', name: 'Gift card', unitPriceCents: amountCents });
  const sale = { orderId: order.id, locationId };
  const payment = { method, mode: 'full', emissionType: 'none', idempotencyKey: clock.newId() } as const;
  recordPayment({ ...sale, ...payment }, context);
  closeOrder(sale, context);
  return { id: code, code, expiresAt, orderId: order.id };
}
