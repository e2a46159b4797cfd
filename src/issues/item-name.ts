import type { LocalDb } from '../store/local-db';

/**
 * The name of the line that a command is about; the command stands as `found`, beside its order. The line itself may be gone:
 * an order that ended elsewhere is read again without what came too late for it.
 */
export const ITEM_NAME = `CASE WHEN json_valid(found.variables) THEN COALESCE(
    (SELECT NULLIF(TRIM(name), '') FROM work_order_item WHERE id = found.variables ->> '$.id'),
    CASE WHEN found.kind IN ('addOrderItem', 'addFreeOrderItem') THEN found.variables ->> '$.name' END,
    (SELECT payload ->> '$.name' FROM catalog_entity
      WHERE kind IN ('product', 'product@takeaway', 'product@delivery')
        AND location_id = work_order.location_id AND id = found.variables ->> '$.productId' LIMIT 1)
  ) END`;

export const itemNameOf = (db: LocalDb, commandId: string): string | null | undefined =>
  db.all<{ name: string | null }>(
    `SELECT ${ITEM_NAME} AS name FROM outbox_command AS found LEFT JOIN work_order ON work_order.id = found.order_id
      WHERE found.id = ?`,
    [commandId],
  )[0]?.name;
