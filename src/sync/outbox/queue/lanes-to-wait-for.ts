import type { LocalDb } from '../../../store/local-db';
import { currentCustomerId } from '../customer-ids/customer-renames';
import { UNSETTLED } from './command-state';
import { headOfLane, isStuck } from './lane-heads';
import type { HeadOf } from './lane-heads';
import { hasUnsettledCommands } from './outbox-queries';

const TABLE_FREEING_KINDS = `('closeOrder', 'cancelOrder', 'discardOrder', 'recordPayment', 'moveOrderToTable')`;

// An order that was moved away no longer names its old table, nor those where it stood in between: the cloud's copy and
// what was queued before do.
const ORDERS_FREEING_TABLE = `
  SELECT command.order_id AS lane
  FROM outbox_command AS command
  JOIN work_order ON work_order.id = command.order_id
  LEFT JOIN server_order_snapshot AS known ON known.order_id = command.order_id AND command.kind = 'moveOrderToTable'
  WHERE command.state IN ${UNSETTLED} AND command.kind IN ${TABLE_FREEING_KINDS} AND command.order_id <> ?1
    AND (
      work_order.table_id = ?2
      OR json_extract(known.json, '$.tableId') = ?2
      OR command.kind = 'moveOrderToTable' AND EXISTS (
        SELECT 1 FROM outbox_command AS earlier
        WHERE earlier.order_id = command.order_id AND earlier.kind IN ('createOrder', 'moveOrderToTable')
          AND CASE WHEN json_valid(earlier.variables) THEN json_extract(earlier.variables, '$.tableId') = ?2 END
      )
    )
  GROUP BY command.order_id
  ORDER BY (
    SELECT MAX(seq) FROM outbox_command AS newest
    WHERE newest.order_id = command.order_id AND newest.state IN ${UNSETTLED}
  ) DESC`;

/**
 * The order that another one on its way to this table has to wait for: the cloud takes no second order on a table until
 * it has heard how the first one left it.
 */
export function tableLaneToWaitFor(db: LocalDb, tableId: string, orderId: string): string | null {
  const headOf: HeadOf = (lane) => headOfLane(db, lane);
  const lanes = db.all<{ lane: string }>(ORDERS_FREEING_TABLE, [orderId, tableId]);
  return lanes.find(({ lane }) => !isStuck(db, headOf(lane)!, headOf))?.lane ?? null;
}

/** The lane that a command about this customer has to wait for, when the cloud hasn't heard of them in full yet. */
export function laneToWaitFor(db: LocalDb, customerId: string): string | null {
  const lane = currentCustomerId(customerId);
  return hasUnsettledCommands(db, lane) ? lane : null;
}
