import { deriveEqualSplit, type EqualSplitState } from '../../domain/payments/equal-split';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { collectedCentsOf, remainingCentsOf } from '../../store/payments/collected-money';
import { orderPaymentHistory } from '../../store/payments/payment-history';
import { doCloseOrder } from '../../sync/gestures/order/order-life';

/** Null while nothing has been collected: the bill then has one figure, not two. */
export const footerRemainingCentsOf = (db: LocalDb, orderId: string, totalCents: number): number | null =>
  collectedCentsOf(db, orderId) > 0 ? remainingCentsOf(db, orderId, totalCents) : null;

/** The split in equal parts that the order's next payment continues. */
export const equalSplitOf = (db: LocalDb, orderId: string, totalCents: number): EqualSplitState | null =>
  deriveEqualSplit(totalCents, orderPaymentHistory(db, orderId));

const dueCentsOf = (db: LocalDb, orderId: string) => remainingCentsOf(db, orderId, orderTotals(db, orderId).totalCents);

/** There was something to pay, and nothing is left of it. */
export const isPaidInFull = (db: LocalDb, orderId: string): boolean =>
  orderTotals(db, orderId).totalCents > 0 && dueCentsOf(db, orderId) === 0;

/** Closes the order when nothing is left to pay. An order that can't be closed stays as it is. */
export function closeOrderIfSettled(db: LocalDb, orderId: string): void {
  if (dueCentsOf(db, orderId) > 0) return;
  try {
    doCloseOrder(db, orderId);
    log.info('cassa: ordine saldato, chiuso e accodato', orderId);
  } catch (error) {
    log.warn('cassa: ordine saldato ma non chiuso, resta aperto', orderId, error);
  }
}
