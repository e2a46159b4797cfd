import type { CardTx } from '../../card/ledger/card-tx';
import { moveCardTx } from '../../card/ledger/card-tx-moves';
import { orderItemVatRateToBasisPoints } from '../../domain/money/vat-basis-points';
import { discountBaseByRate, splitDiscountByRate } from '../../domain/order-lines/order-discount';
import { DIFFERENCE_NAME, isLive } from '../../domain/order-lines/order-item';
import type { LocalDb } from '../../store/local-db';
import { toDiscountBaseLine } from '../../store/orders/order-totals';
import { OPEN_ORDER_STATUS, type WorkOrder } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { openOrderForMoney } from '../../sync/gestures/order/order-for-money';
import { doAddFreeItem } from '../../sync/gestures/prices/add-free-item';

/**
 * Answers the order that takes what a card was charged for `order`. Others may have paid for it, ended it or taken a dish off
 * while the guest was at the terminal: the money is in the house all the same, and has to come onto its books.
 */
export function billForCharge(
  db: LocalDb,
  { id, amountCents }: Pick<CardTx, 'amountCents' | 'id'>,
  order: WorkOrder,
  dueCents: number,
): string {
  const isDue = order.status === OPEN_ORDER_STATUS && dueCents > 0;
  if (isDue && amountCents <= dueCents) return order.id;
  return db.transaction(() => {
    if (isDue) {
      for (const { vatRate: vatRateBasisPoints, grossCents } of atRatesOf(db, order.id, amountCents - dueCents)) {
        const line = { name: DIFFERENCE_NAME, unitPriceCents: grossCents, vatRateBasisPoints, quantity: 1 };
        doAddFreeItem(db, { orderId: order.id, ...line });
      }
      return order.id;
    }
    const orderId = openOrderForMoney(db, order, amountCents, atRatesOf(db, order.id, amountCents));
    // From now on this is its bill, whatever becomes of the payment.
    moveCardTx(db, id, () => ({ verdict: 'moved', changes: { orderId } }));
    return orderId;
  });
}

/** The amount at the VAT rates of what the order has sold. */
const atRatesOf = (db: LocalDb, orderId: string, cents: number) =>
  splitDiscountByRate(
    BigInt(cents),
    discountBaseByRate(readItems(db, orderId).filter(isLive).map(toDiscountBaseLine)),
  ).map(({ vatRate, amountCents }) => ({
    vatRate: orderItemVatRateToBasisPoints(vatRate),
    grossCents: Number(amountCents),
  }));
