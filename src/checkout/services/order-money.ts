import { isCookable, isLive } from '../../domain/order-lines/order-item';
import { deriveEqualSplit, type EqualSplitState } from '../../domain/payments/equal-split';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { readItems } from '../../store/orders/work-order-item';
import { moneyOf, remainingCentsOf, settledCentsOf } from '../../store/payments/collected-money';
import { orderPaymentHistory } from '../../store/payments/payment-history';

/** Null while nothing is settled: the bill then has one figure, not two. */
export const footerRemainingCentsOf = (db: LocalDb, orderId: string, totalCents: number): number | null =>
  settledCentsOf(db, orderId) > 0 ? remainingCentsOf(db, orderId, totalCents) : null;

/** The split in equal parts that the order's next payment continues. What is invoiced later isn't shared. */
export function equalSplitOf(db: LocalDb, orderId: string, totalCents: number): EqualSplitState | null {
  const { collectedCents, settledCents } = moneyOf(db, orderId);
  return deriveEqualSplit(totalCents - (settledCents - collectedCents), orderPaymentHistory(db, orderId));
}

const dueCentsOf = (db: LocalDb, orderId: string) => remainingCentsOf(db, orderId, orderTotals(db, orderId).totalCents);

/** The guests have had something, and nothing of it is left to pay: it may also be on the house. */
export const isPaidInFull = (db: LocalDb, orderId: string): boolean =>
  dueCentsOf(db, orderId) === 0 && (hasDishes(db, orderId) || settledCentsOf(db, orderId) > 0);

const hasDishes = (db: LocalDb, orderId: string): boolean =>
  readItems(db, orderId).some((line) => isLive(line) && line.parentId === null && isCookable(line.type));
