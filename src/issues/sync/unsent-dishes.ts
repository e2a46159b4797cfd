import { isCookable } from '../../domain/order-lines/order-item';
import { soldDishes } from '../../domain/order-lines/sold-dish';
import { DEFAULT_JOB_AGE_WINDOW_MINUTES } from '../../print/fiscal/job-age';
import { readPrinters, readTerminalRoutes } from '../../store/catalogue/readers/printers';
import type { LocalDb } from '../../store/local-db';
import { readOrder } from '../../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { houseNow } from '../../store/server-clock';
import { withCooksOfNow } from '../../sync/gestures/kitchen/cooks-of-now';
import { uncookedText } from './told-text';

/**
 * What one device typed, or sent too late, and another took the money for, where this one did either. The kitchen may have
 * heard of a dish since this till last did: the cloud's answer to the closing tells, and of a dish of its own handhelds it
 * knows at once. At the counter whoever takes the money hands over the dish.
 */
const UNSENT = `SELECT line.id, bill.id AS orderId FROM work_order AS bill
  JOIN work_order_item AS line ON line.order_id = bill.id AND line.status = 'new' AND parent_id IS NULL
  LEFT JOIN outbox_command AS closing ON closing.order_id = bill.id AND closing.kind = 'closeOrder' AND closing.state <> 'discarded'
  LEFT JOIN outbox_command AS typed ON typed.order_id = bill.id AND instr(typed.variables, line.id)
    AND CASE typed.state WHEN 'discarded' THEN typed.kind = 'submitOrder' ELSE typed.kind IN ('addOrderItem', 'addFreeOrderItem') END
  WHERE bill.status = 'closed' AND bill.local_updated_at >= ? AND kitchen_release_at IS NULL
    AND (table_id IS NOT NULL OR channel <> 'dine_in')
    AND CASE WHEN closing.id IS NULL THEN typed.id IS NOT NULL AND typed.actor_user_id IS NULL
      ELSE typed.actor_user_id IS NOT NULL OR typed.id IS NULL AND closing.state = 'done' END
    AND NOT EXISTS (SELECT 1 FROM outbox_command AS seen
      WHERE seen.order_id = bill.id AND seen_at IS NOT NULL
        AND (rule IS NULL OR kind = 'submitOrder' AND state = 'discarded'))`;

export const PAID_UNSENT = 'pagati e mai mandati in cucina';

/** "2 Tiramisù", by the bills that they are on: paid, never sent to the kitchen, and nobody has seen to them. */
export function unsentDishes(db: LocalDb): Map<string, string> {
  const since = new Date(houseNow().getTime() - DEFAULT_JOB_AGE_WINDOW_MINUTES * 60_000).toISOString();
  const unsent = db.all<{ id: string; orderId: string }>(UNSENT, [since]);
  const told = new Map<string, string>();
  for (const orderId of new Set(unsent.map((line) => line.orderId))) {
    const { locationId } = readOrder(db, orderId)!;
    const units = new Map<string, number>();
    const lines = withCooksOfNow(db, locationId, readItems(db, orderId));
    for (const { id, type, name, quantity, dish } of soldDishes(lines)) {
      const isMissed = unsent.some((line) => line.id === id) && isCookable(type) && hasSheet(db, locationId, dish);
      // The bill may have been closed before the cloud heard of a sheet that is out.
      if (isMissed && uncookedText(db, orderId, id)) units.set(name, (units.get(name) ?? 0) + quantity);
    }
    if (units.size > 0) told.set(orderId, [...units].map(([name, quantity]) => `${quantity} ${name}`).join(', '));
  }
  return told;
}

/** A till without routes of its own leaves the sheets to others. */
function hasSheet(db: LocalDb, locationId: string, { primaryDepartmentIds }: WorkOrderItem): boolean {
  const routes = readTerminalRoutes(db, locationId);
  if (routes.length > 0) return routes.some(({ departmentId }) => primaryDepartmentIds.includes(departmentId));
  return primaryDepartmentIds.length > 0 && readPrinters(db, locationId).length > 0;
}
