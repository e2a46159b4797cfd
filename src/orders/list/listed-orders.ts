import { OrderStatus } from '../../api/schema-enums';
import { KITCHEN_ITEM_TYPES } from '../../domain/order-lines/order-item';
import type { LocalDb } from '../../store/local-db';
import { CLOSED_ORDER_RETENTION_MS } from '../../store/orders/order-removal';
import { OPEN_ORDER_STATUS, type WorkOrder } from '../../store/orders/work-order';
import { houseNow, isHouseTimeSure } from '../../store/server-clock';
import { UNSETTLED } from '../../sync/outbox/queue/command-state';
import { ORDER_SUM } from '../order-sum';

export interface ListedOrder extends Pick<
  WorkOrder,
  'id' | 'tableId' | 'channel' | 'customerName' | 'people' | 'displayNumber' | 'paidCents' | 'createdAt'
> {
  totalCents: number;
  /** Lines that the kitchen hasn't seen. Covers without guests are nothing to send. */
  unsentLines: number;
}

// Orders that ended long ago leave the file little by little. They aren't looked through for the few that are shown:
// those of the last days, and older ones that still have something to send. (SQLite would start from the status, but for
// the plus.)
const LISTED = `FROM work_order WHERE location_id = ? AND id IN (
  SELECT id FROM work_order WHERE status = ? AND local_updated_at >= ?
  UNION SELECT order_id FROM outbox_command WHERE state IN ${UNSETTLED}
) AND +status = ?`;

/** Each with what it comes to, in one question: a week has thousands of orders. */
const ORDERS = `SELECT id, table_id AS tableId, channel, customer_name AS customerName, people, display_number AS displayNumber,
    paid_cents AS paidCents, created_at AS createdAt,
    ${ORDER_SUM} AS totalCents,
    (SELECT COUNT(*) FROM work_order_item WHERE order_id = work_order.id AND parent_id IS NULL AND status = 'new' AND quantity <> 0
      AND type IN (${KITCHEN_ITEM_TYPES.map((type) => `'${type}'`).join(', ')})) AS unsentLines
  ${LISTED} ORDER BY created_at DESC, id`;

function listedParams(locationId: string, status: OrderStatus): string[] {
  const isAnyAge = status === OPEN_ORDER_STATUS || !isHouseTimeSure();
  const since = isAnyAge ? '' : new Date(houseNow().getTime() - CLOSED_ORDER_RETENTION_MS).toISOString();
  return [locationId, status, since, status];
}

/** The location's orders with the status, newest first. */
export const readListedOrders = (db: LocalDb, locationId: string, status: OrderStatus): ListedOrder[] =>
  db.all<ListedOrder>(ORDERS, listedParams(locationId, status));

export const countListedOrders = (db: LocalDb, locationId: string, status: OrderStatus): number =>
  db.all<{ count: number }>(`SELECT COUNT(*) AS count ${LISTED}`, listedParams(locationId, status))[0]!.count;
