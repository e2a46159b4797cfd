import { payableDishes, selectableDishes } from '../../domain/payments/checkout/item-picks';
import { paidByAmount } from '../../domain/payments/past-payments';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { OPEN_ORDER_STATUS, readOrder, resolveOrderId } from '../../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { hasUnknownPayments, remainingCentsOf } from '../../store/payments/collected-money';
import { orderPaymentHistory, paidItemQuantitiesOf } from '../../store/payments/payment-history';
import type { PaidParts } from '../rules/amount-modes';
import { initialCheckoutCustomerId } from '../rules/checkout-customer';
import { liveItems } from '../rules/local-residual';
import { equalSplitOf, isPaidInFull, overpaidCentsOf } from '../services/order-money';

/** Units of one order line that nobody has paid for. */
export interface PayableDish {
  dish: WorkOrderItem;
  available: number;
}

/** What an order costs and what of it is still to be paid, as this till knows it now. */
export interface Bill extends PaidParts {
  orderId: string;
  isOpen: boolean;
  customerId: string | null;
  people: number;
  totalCents: number;
  remainingCents: number;
  /** There was something to pay, and nothing is left of it. */
  isPaid: boolean;
  /** What the guests get back of what they have paid. */
  overpaidCents: number;
  /** Each dish is followed by its modifiers. */
  dishes: readonly PayableDish[];
}

/** The cloud may have given the order another id since the checkout opened. */
export function readBill(db: LocalDb, askedId: string): Bill {
  const orderId = resolveOrderId(db, askedId) ?? askedId;
  const order = readOrder(db, orderId);
  const { totalCents } = orderTotals(db, orderId);
  return {
    orderId,
    isOpen: order?.status === OPEN_ORDER_STATUS,
    customerId: initialCheckoutCustomerId(order),
    people: order?.people ?? 0,
    totalCents,
    remainingCents: remainingCentsOf(db, orderId, totalCents),
    isPaid: isPaidInFull(db, orderId),
    overpaidCents: overpaidCentsOf(db, orderId),
    dishes: payableDishes(selectableDishes(liveItems(readItems(db, orderId))), paidItemQuantitiesOf(db, orderId)),
    equalSplit: equalSplitOf(db, orderId, totalCents),
    paidByAmount: paidByAmount(orderPaymentHistory(db, orderId)),
    paymentsUnknown: hasUnknownPayments(db, orderId),
  };
}
