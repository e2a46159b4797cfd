import type { LocalDb } from '../store/local-db';
import type { WorkOrderItem } from '../store/orders/work-order-item';

/** Only new lines are sent: what changes about the others, the kitchen reads nowhere. */
export const isOnSheet = ({ status, primaryDepartmentIds }: WorkOrderItem): boolean =>
  status !== 'new' && primaryDepartmentIds.length > 0;

const TAKEN_OFF = 'Quello che hai tolto è ancora sulla comanda in cucina: avvisa chi cucina.';

/** What to say to whoever has taken these lines off. */
export const takenOffNotice = (lines: readonly WorkOrderItem[]): string | undefined =>
  lines.some(isOnSheet) ? TAKEN_OFF : undefined;

/** Asked also about an order whose lines can't be read any more. */
export const isInKitchen = (db: LocalDb, orderId: string): boolean =>
  db.all(
    `SELECT 1 FROM work_order_item
      WHERE order_id = ? AND status NOT IN ('new', 'deleted') AND primary_department_ids <> '[]' LIMIT 1`,
    [orderId],
  ).length > 0;
