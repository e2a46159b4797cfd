import type { LocalDb } from '../store/local-db';
import type { WorkOrderItem } from '../store/orders/work-order-item';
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
