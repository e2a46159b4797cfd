import { aggregateDiscountLines } from '../../domain/order-lines/discount-lines';
import { soldDishes } from '../../domain/order-lines/sold-dish';
import { payableDishes, type PayableDish } from '../../domain/payments/checkout/item-picks';
import { paymentReducesRemaining } from '../../domain/payments/equal-split';
import { paidByAmount } from '../../domain/payments/past-payments';
import type { LocalDb } from '../../store/local-db';
import { orderTotals, toTotalsItem } from '../../store/orders/order-totals';
import { OPEN_ORDER_STATUS, readOrder, resolveOrderId } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { hasUnknownPayments, remainingCentsOf } from '../../store/payments/collected-money';
import { orderPaymentHistory, paidItemQuantitiesOf } from '../../store/payments/payment-history';
import { excessOf, waitsForKitchen } from '../../sync/gestures/order/settled-order';
import type { PaidParts } from '../rules/amount-modes';
import { initialCheckoutCustomerId } from '../rules/checkout-customer';
import { equalSplitOf, isPaidInFull } from '../services/order-money';

/** What an order costs and what of it is still to be paid, as this till knows it now. */
export interface Bill extends PaidParts {
  orderId: string;
  isOpen: boolean;
  customerId: string | null;
  people: number;
  totalCents: number;
  remainingCents: number;
  /** The guests have had something, and nothing of it is left to pay. */
  isPaid: boolean;
  /** What the guests get back of what they have paid. */
  overpaidCents: number;
  /** What the invoice that follows is too high by. */
  overInvoicedCents: number;
  /** A receipt was made for a part of it. */
  hasReceipt: boolean;
  paidByGiftCard: boolean;
  /** Closed now, it would never be cooked. */
  waitsForKitchen: boolean;
  dishes: readonly PayableDish[];
  /** Taken off the whole bill, and off none of its dishes. */
  discountCents: number;
}

/** The cloud may have given the order another id since the checkout opened. */
export function readBill(db: LocalDb, askedId: string): Bill {
  const orderId = resolveOrderId(db, askedId) ?? askedId;
  const order = readOrder(db, orderId);
  const items = readItems(db, orderId);
  const { totalCents } = orderTotals(db, orderId);
  const payments = orderPaymentHistory(db, orderId);
  const paid = payments.filter(paymentReducesRemaining);
  return {
    orderId,
    isOpen: order?.status === OPEN_ORDER_STATUS,
    customerId: initialCheckoutCustomerId(order),
    people: order?.people ?? 0,
    totalCents,
    remainingCents: remainingCentsOf(db, orderId, totalCents),
    isPaid: isPaidInFull(db, orderId),
    ...excessOf(db, orderId),
    hasReceipt: paid.some(({ emissionType }) => emissionType === 'receipt'),
    paidByGiftCard: paid.some(({ method }) => method === 'giftCard'),
    waitsForKitchen: waitsForKitchen(db, orderId),
    dishes: payableDishes(soldDishes(items), paidItemQuantitiesOf(db, orderId)),
    discountCents: -Number(aggregateDiscountLines(items.map(toTotalsItem))?.signedAmountCents ?? 0),
    equalSplit: equalSplitOf(db, orderId, totalCents),
    paidByAmount: paidByAmount(payments),
    paymentsUnknown: hasUnknownPayments(db, orderId),
  };
}
