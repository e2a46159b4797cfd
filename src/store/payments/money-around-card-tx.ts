import { paymentReducesRemaining } from '../../domain/payments/equal-split';
import type { LocalDb } from '../local-db';
import { orderTotals } from '../orders/order-totals';
import { readOrder } from '../orders/work-order';
import { collectedCentsOf, remainingCentsOf } from './collected-money';
import { orderPaymentHistory } from './payment-history';

/** What is read of a card charge. */
interface Charge {
  id: string;
  paymentId: string | null;
  orderId: string | null;
  startedAt: string;
}

export interface MoneyAroundCardTx {
  collectedCents: number;
  remainingCents: number;
  /** Paid after the charge began: the guest may have paid twice. */
  laterCents: number;
}

/** How the order of an approved charge stands, for whoever decides whether to record the charge as a payment. */
export function orderMoneyAroundCardTx(db: LocalDb, tx: Charge): MoneyAroundCardTx | null {
  const { orderId } = tx;
  if (orderId === null || readOrder(db, orderId) === null) return null;
  const laterCents = orderPaymentHistory(db, orderId)
    .filter((payment) => payment.id !== tx.id && payment.id !== tx.paymentId)
    .filter((payment) => payment.at > tx.startedAt && paymentReducesRemaining(payment))
    .reduce((sum, { amountCents }) => sum + amountCents, 0);
  return {
    collectedCents: collectedCentsOf(db, orderId),
    remainingCents: remainingCentsOf(db, orderId, orderTotals(db, orderId).totalCents),
    laterCents,
  };
}
