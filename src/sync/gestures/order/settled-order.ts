import { isCookable, newDishCount } from '../../../domain/order-lines/order-item';
import { businessDayOf } from '../../../domain/time/business-day';
import { houseZone } from '../../../domain/time/house-zone';
import { log } from '../../../platform/log';
import { DiskError } from '../../../store/db/disk-error';
import type { LocalDb } from '../../../store/local-db';
import { orderTotals } from '../../../store/orders/order-totals';
import { readOrder, type WorkOrder } from '../../../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../../store/orders/work-order-item';
import { moneyOf } from '../../../store/payments/collected-money';
import { readOrderPayments } from '../../../store/payments/local-payment';
import { houseInstant, houseNow } from '../../../store/server-clock';
import { alreadyFiredTopLevelLines } from '../kitchen/tranche';
import { doCloseOrder } from './order-life';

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

const hasNewDishes = (db: LocalDb, orderId: string) => newDishCount(readItems(db, orderId)) > 0;

/** Once it has begun, only more for a department that cooks for it already: a drink from elsewhere is taken along. */
function hasDishesToCook(db: LocalDb, orderId: string): boolean {
  const lines = readItems(db, orderId);
  const begun = alreadyFiredTopLevelLines(lines);
  const cooks = new Set(begun.flatMap((dish) => dish.primaryDepartmentIds));
  const isToCook = (dish: WorkOrderItem) => begun.length === 0 || dish.primaryDepartmentIds.some((id) => cooks.has(id));
  return lines.some((line) => line.status === 'new' && isCookable(line.type) && isToCook(line));
}

/** Not every house sends its orders to a kitchen: what was for yesterday has been fetched, or never will be. */
function isForEarlierDay({ scheduledAt, kitchenReleaseAt }: WorkOrder): boolean {
  const due = scheduledAt ?? kitchenReleaseAt;
  return due !== null && businessDayOf(new Date(due), houseZone()) < businessDayOf(houseNow(), houseZone());
}

/** The kitchen is to begin it later, by itself or when somebody sends it, and nobody would if it were closed before. */
export function waitsForKitchen(db: LocalDb, orderId: string): boolean {
  const order = readOrder(db, orderId);
  if (!order || isForEarlierDay(order)) return false;
  const { kitchenReleaseAt, scheduledAt } = order;
  const isLater = kitchenReleaseAt !== null || (scheduledAt !== null && scheduledAt > houseInstant());
  return isLater && hasDishesToCook(db, orderId);
}

/** Closes the order when there is nothing left to pay, nor to give back. An order that can't be closed stays as it is. */
export function closeOrderIfSettled(db: LocalDb, orderId: string): void {
  const isDue = moneyOf(db, orderId).settledCents < orderTotals(db, orderId).totalCents;
  if (isDue || excessOf(db, orderId).overpaidCents > 0 || waitsForKitchen(db, orderId)) return;
  try {
    doCloseOrder(db, orderId);
    log.info('cassa: ordine saldato, chiuso e accodato', orderId);
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.warn('cassa: ordine saldato ma non chiuso, resta aperto', orderId, error);
  }
}

/**
 * Ends an order that was paid here before the kitchen had it, when that has it or its day is over. One paid online stays
 * until its guest has fetched it.
 */
export function closeIfPaidAhead(db: LocalDb, orderId: string): void {
  if (readOrderPayments(db, orderId).length === 0) return;
  const order = readOrder(db, orderId);
  if (!hasNewDishes(db, orderId) || (order && isForEarlierDay(order))) closeOrderIfSettled(db, orderId);
}
