import { isCookable, isLive } from '../../domain/order-lines/order-item';
import { deriveEqualSplit, type EqualSplitState } from '../../domain/payments/equal-split';
import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { readItems } from '../../store/orders/work-order-item';
import { moneyOf, remainingCentsOf, settledCentsOf } from '../../store/payments/collected-money';
import { orderPaymentHistory } from '../../store/payments/payment-history';
import { doCloseOrder } from '../../sync/gestures/order/order-life';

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

/**
 * What is settled beyond what the bill comes to, because the guests have sent a dish back since: the money that they get back,
 * and what the invoice that follows is too high by. That hasn't been paid yet, and nobody can give it back.
 */
export function excessOf(db: LocalDb, orderId: string): { overpaidCents: number; overInvoicedCents: number } {
  const { collectedCents, settledCents } = moneyOf(db, orderId);
  const excessCents = Math.max(0, settledCents - orderTotals(db, orderId).totalCents);
  const overpaidCents = Math.min(collectedCents, excessCents);
  return { overpaidCents, overInvoicedCents: excessCents - overpaidCents };
}

/** Closes the order when there is nothing left to pay, nor to give back. An order that can't be closed stays as it is. */
export function closeOrderIfSettled(db: LocalDb, orderId: string): void {
  if (dueCentsOf(db, orderId) > 0 || excessOf(db, orderId).overpaidCents > 0) return;
  try {
    doCloseOrder(db, orderId);
    log.info('cassa: ordine saldato, chiuso e accodato', orderId);
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.warn('cassa: ordine saldato ma non chiuso, resta aperto', orderId, error);
  }
}
