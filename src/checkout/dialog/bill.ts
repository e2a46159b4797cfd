import { payableDishes, selectableDishes } from '../../domain/payments/checkout/item-picks';
import type { EqualSplitState } from '../../domain/payments/equal-split';
import { paidByAmount } from '../../domain/payments/past-payments';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { OPEN_ORDER_STATUS, readOrder, resolveOrderId } from '../../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { remainingCentsOf } from '../../store/payments/collected-money';
import { orderPaymentHistory, paidItemQuantitiesOf } from '../../store/payments/payment-history';
import { initialCheckoutCustomerId } from '../rules/checkout-customer';
import { liveItems } from '../rules/local-residual';
import { equalSplitOf } from '../services/order-money';

/** Units of one order line that nobody has paid for. */
export interface PayableDish {
  dish: WorkOrderItem;
  available: number;
}

/** What an order costs and what of it is still to be paid, as this till knows it now. */
export interface Bill {
  orderId: string;
  isOpen: boolean;
  customerId: string | null;
  people: number;
  totalCents: number;
  remainingCents: number;
  /** Each dish is followed by its modifiers. */
  dishes: readonly PayableDish[];
  /** The split in equal parts that is running. */
  equalSplit: EqualSplitState | null;
  /** Money came in that belongs to no dish. */
  paidByAmount: boolean;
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
    dishes: payableDishes(selectableDishes(liveItems(readItems(db, orderId))), paidItemQuantitiesOf(db, orderId)),
    equalSplit: equalSplitOf(db, orderId, totalCents),
    paidByAmount: paidByAmount(orderPaymentHistory(db, orderId)),
  };
}
