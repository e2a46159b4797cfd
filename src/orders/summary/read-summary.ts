import { readTables } from '../../store/catalogue/readers/places';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { readOrder, resolveOrderId } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { hasPermission } from '../../store/permissions/active-permissions';
import { whereOf } from '../where-of';
import { isFinishedStatus, moneyStatusOf } from './finished-order';
import { orderSummaryLines } from './order-summary-lines';

/** All that this till knows of an order that is over; null for any other. */
export function readSummary(db: LocalDb, askedId: string) {
  const order = readOrder(db, resolveOrderId(db, askedId) ?? askedId);
  if (!order || !isFinishedStatus(order.status)) return null;
  return {
    order,
    status: order.status,
    money: moneyStatusOf(db, order.id, order.status),
    title: whereOf(order, readTables(db, order.locationId)).title,
    lines: orderSummaryLines(readItems(db, order.id)),
    totalCents: orderTotals(db, order.id).totalCents,
    mayReopen: hasPermission(db, order.locationId, 'order.write'),
  };
}

export type OrderSummary = NonNullable<ReturnType<typeof readSummary>>;
