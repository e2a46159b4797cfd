import { isLive } from '../domain/order-lines/order-item';
import type { LocalDb } from '../store/local-db';
import type { WorkOrder } from '../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../store/orders/work-order-item';
import { linesOnWaitingSheets } from '../sync/gestures/kitchen/waiting-sheets';

/** Only new lines are sent: what changes about the others, the kitchen reads nowhere. */
export const isOnSheet = ({ status, primaryDepartmentIds }: WorkOrderItem): boolean =>
  status !== 'new' && primaryDepartmentIds.length > 0;

const TAKEN_OFF = 'Quello che hai tolto è ancora sulla comanda in cucina: avvisa chi cucina.';

/** What to say to whoever takes these lines off. */
export function takenOffNotice(db: LocalDb, lines: readonly WorkOrderItem[]): string | undefined {
  const sent = lines.filter(isOnSheet);
  return sent.length > 0 && isOnPaper(db, sent) ? TAKEN_OFF : undefined;
}

/** Asked also about an order whose lines can't be read any more. */
export function isInKitchen(db: LocalDb, orderId: string): boolean {
  const sent = db.all<{ id: string }>(
    `SELECT id FROM work_order_item
      WHERE order_id = ? AND status NOT IN ('new', 'deleted') AND primary_department_ids <> '[]'`,
    [orderId],
  );
  return sent.length > 0 && isOnPaper(db, sent);
}

/** A sheet that still waits for its printer comes out without what was taken off. */
export function isOnPaper(db: LocalDb, lines: readonly { id: string }[]): boolean {
  const waiting = linesOnWaitingSheets(db);
  return lines.some(({ id }) => !waiting.has(id));
}

const OLD_HEAD = 'La comanda in cucina dice ancora com’era prima: avvisa chi cucina, o ristampala.';

/** What a sheet says of whoever gets the dishes, where and when. */
const headOf = ({ customerName, scheduledAt, ...order }: WorkOrder) => [
  customerName,
  scheduledAt,
  order.deliveryStreet,
  order.deliveryHouseNumber,
  order.deliveryPostalCode,
  order.deliveryCity,
];

/** What to say to whoever has changed that. A sheet that still waits for its printer has the old one, too. */
export function oldHeadNotice(db: LocalDb, before: WorkOrder, now: WorkOrder): string | null {
  const isOld = JSON.stringify(headOf(before)) !== JSON.stringify(headOf(now));
  return isOld && readItems(db, now.id).some((line) => isLive(line) && isOnSheet(line)) ? OLD_HEAD : null;
}
