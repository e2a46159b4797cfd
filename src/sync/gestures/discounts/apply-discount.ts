import { orderItemVatRateToBasisPoints } from '../../../domain/money/vat-basis-points';
import { allocateOrderDiscount, type DiscountRequest } from '../../../domain/order-lines/order-discount';
import { isLive } from '../../../domain/order-lines/order-item';
import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import { toDiscountBaseLine } from '../../../store/orders/order-totals';
import { readItems, upsertItem } from '../../../store/orders/work-order-item';
import { settledCentsOf } from '../../../store/payments/collected-money';
import { applyOrderDiscountCommand, type DiscountAmount } from '../../outbox/commands/order-commands';
import { siblingId } from '../../cloud-ids/sibling-id';
import { changeOrder, newEntityId, rewriteOrder, type ForwardedGesture } from '../gesture';
import { nextSortIndex } from '../lines/line-places';
import { newLine } from '../lines/new-line';

export type OrderDiscount = { orderId: string } & DiscountAmount;

/** The cloud's own rules for the same refusals. */
export type DiscountRefusal = 'discount_exceeds_total' | 'discount_on_paid_item';
export type DiscountOutcome = { ok: true } | { ok: false; rule: DiscountRefusal };

/** What a till calls its own discounts. Those that a guest has for points or a coupon come from the cloud, named after them. */
export const DISCOUNT_NAME = 'Sconto';

/**
 * Takes the discount off every VAT rate in proportion. The cloud is told only what was asked for: it spreads the
 * discount itself, and its lines replace these.
 */
export function doApplyDiscount(
  db: LocalDb,
  { orderId, ...amount }: OrderDiscount,
  forwarded?: ForwardedGesture,
): DiscountOutcome {
  const discountId = newEntityId(forwarded);
  return changeOrder(db, orderId, forwarded, (order, on, queue) => {
    const request = toRequest(amount);
    if (settledCentsOf(db, orderId) > 0) return refused(orderId, 'discount_on_paid_item', 'order_already_paid');
    const lines = readItems(db, orderId);
    const orderLines = lines.filter(isLive).map(toDiscountBaseLine);
    const allocation = allocateOrderDiscount({ orderLines, request });
    if (!allocation.ok) return refused(orderId, 'discount_exceeds_total', allocation.reason);

    const firstPlace = nextSortIndex(lines);
    allocation.shares.forEach(({ vatRate, amountCents }, place) => {
      const share = newLine({
        // A handheld and its mother till name the shares alike, or the one couldn't tell the other to take them back.
        id: siblingId(discountId, place),
        orderId,
        type: 'discount',
        name: DISCOUNT_NAME,
        unitPriceCents: -Number(amountCents),
        quantity: 1,
        vatRateBasisPoints: orderItemVatRateToBasisPoints(vatRate),
        sortIndex: firstPlace + place,
      });
      upsertItem(db, share);
    });
    rewriteOrder(db, order, on);
    queue(applyOrderDiscountCommand({ ...on, discountId, amount }));
    return { ok: true };
  });
}

function toRequest(amount: DiscountAmount): DiscountRequest {
  if (!('amountCents' in amount)) return { kind: 'percent', percentBasisPoints: amount.percentBasisPoints };
  const { amountCents } = amount;
  if (!Number.isSafeInteger(amountCents) || amountCents <= 0) {
    throw new Error(`Discount amount ${amountCents} is not a positive amount`);
  }
  return { kind: 'amount', amountCents: BigInt(amountCents) };
}

function refused(orderId: string, rule: DiscountRefusal, reason: string): DiscountOutcome {
  log.info('cassa: sconto rifiutato in locale, niente riga e niente coda', orderId, reason);
  return { ok: false, rule };
}
