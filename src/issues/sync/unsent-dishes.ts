import { isCookable } from '../../domain/order-lines/order-item';
import { soldDishes } from '../../domain/order-lines/sold-dish';
import { DEFAULT_JOB_AGE_WINDOW_MINUTES } from '../../print/fiscal/job-age';
import { readPrinters, readTerminalRoutes } from '../../store/catalogue/readers/printers';
import type { LocalDb } from '../../store/local-db';
import { readOrder } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { houseNow } from '../../store/server-clock';
import { readSelectedTerminalId } from '../../store/settings/session-choice';
import { withCooksOfNow } from '../../sync/gestures/kitchen/cooks-of-now';
import { uncookedText } from './told-text';

/**
 * What one device typed and another took the money for, where this one did either. The kitchen may have heard of a dish since
 * this till last did: the cloud's answer to the closing tells, and of a dish of its own handhelds it knows at once.
 */
const UNSENT = `WITH
  bill AS (SELECT id, (SELECT MAX(state = 'done') FROM outbox_command
      WHERE order_id = work_order.id AND kind = 'closeOrder' AND state <> 'discarded') AS is_closing_told
    FROM work_order WHERE status = 'closed' AND local_updated_at >= ? AND kitchen_release_at IS NULL),
  dish AS (SELECT line.id, order_id, is_closing_told, (SELECT MAX(actor_user_id IS NULL) FROM outbox_command AS typed
      WHERE typed.order_id = bill.id AND kind IN ('addOrderItem', 'addFreeOrderItem') AND instr(variables, line.id)) AS is_typed_here
    FROM bill JOIN work_order_item AS line ON line.order_id = bill.id WHERE line.status = 'new' AND parent_id IS NULL)
  SELECT id, order_id AS orderId FROM dish
    WHERE CASE WHEN is_closing_told IS NULL THEN is_typed_here ELSE COALESCE(NOT is_typed_here, is_closing_told) END
      AND NOT EXISTS (SELECT 1 FROM outbox_command AS seen
        WHERE seen.order_id = dish.order_id AND rule IS NULL AND seen_at IS NOT NULL)`;

export const PAID_UNSENT = 'pagati e mai mandati in cucina';

/** "2 Tiramisù", by the bills that they are on: paid, never sent to the kitchen, and nobody has seen to them. */
export function unsentDishes(db: LocalDb): Map<string, string> {
  const since = new Date(houseNow().getTime() - DEFAULT_JOB_AGE_WINDOW_MINUTES * 60_000).toISOString();
  const found = db.all<{ id: string; orderId: string }>(UNSENT, [since]);
  const unsent = new Set(found.map(({ id }) => id));
  const told = new Map<string, string>();
  for (const orderId of new Set(found.map((dish) => dish.orderId))) {
    const { locationId } = readOrder(db, orderId)!;
    const lines = withCooksOfNow(db, locationId, readItems(db, orderId));
    const units = new Map<string, number>();
    for (const { id, type, name, quantity, dish } of soldDishes(lines)) {
      const isMissed = unsent.has(id) && isCookable(type) && hasSheet(db, locationId, dish.primaryDepartmentIds);
      // The bill may have been closed before the cloud heard of a sheet that is out.
      if (!isMissed || uncookedText(db, orderId, id) === null) continue;
      units.set(name, (units.get(name) ?? 0) + quantity);
    }
    const what = [...units].map(([name, quantity]) => `${quantity} ${name}`).join(', ');
    if (what) told.set(orderId, what);
  }
  return told;
}

/** A till without routes of its own leaves the sheets to others. */
function hasSheet(db: LocalDb, locationId: string, departmentIds: readonly string[]): boolean {
  const terminalId = readSelectedTerminalId(db);
  const routes = readTerminalRoutes(db, locationId).filter((route) => route.terminalId === terminalId);
  return routes.length > 0
    ? routes.some(({ departmentId }) => departmentIds.includes(departmentId))
    : departmentIds.length > 0 && readPrinters(db, locationId).length > 0;
}
