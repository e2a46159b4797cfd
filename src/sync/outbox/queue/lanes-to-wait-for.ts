import type { LocalDb } from '../../../store/local-db';
import { readLocalPayment } from '../../../store/payments/local-payment';
import { currentCustomerId } from '../../cloud-ids/customer-renames';
import { UNSETTLED } from './command-state';
import { headOfLane, isStuck, type HeadOf, type LaneHead } from './lane-heads';
import { hasUnsettledCommands } from './outbox-queries';

const TABLE_FREEING_KINDS = `('closeOrder', 'cancelOrder', 'discardOrder', 'recordPayment', 'moveOrderToTable')`;

// A move tells where an order goes. It leaves the table that the order was opened on or moved to before, or, when all that
// has been settled, the one where the cloud saw it last.
const ORDERS_FREEING_TABLE = `
  SELECT command.order_id AS lane
  FROM outbox_command AS command
  JOIN work_order ON work_order.id = command.order_id
  LEFT JOIN outbox_command AS seated ON command.kind = 'moveOrderToTable' AND seated.seq = (
    SELECT MAX(seq) FROM outbox_command
    WHERE order_id = command.order_id AND kind IN ('createOrder', 'moveOrderToTable') AND seq < command.seq
  )
  LEFT JOIN server_order_snapshot AS known
    ON known.order_id = command.order_id AND command.kind = 'moveOrderToTable'
    AND (seated.state IN ${UNSETTLED}) IS NOT TRUE
  WHERE command.state IN ${UNSETTLED} AND command.kind IN ${TABLE_FREEING_KINDS} AND command.order_id <> ?1
    AND ?2 IN (
      CASE command.kind WHEN 'moveOrderToTable' THEN NULL ELSE work_order.table_id END,
      CASE WHEN json_valid(seated.variables) THEN json_extract(seated.variables, '$.tableId') END,
      json_extract(known.json, '$.tableId')
    )
  GROUP BY command.order_id
  ORDER BY MAX(command.seq) DESC`;

/**
 * The order that another one on its way to this table has to wait for: the cloud takes no second order on a table until
 * it has heard how the first one left it.
 */
export function tableLaneToWaitFor(db: LocalDb, tableId: string, orderId: string): string | null {
  const headOf: HeadOf = (lane) => headOfLane(db, lane);
  const lanes = db.all<{ lane: string }>(ORDERS_FREEING_TABLE, [orderId, tableId]);
  const moves = (head: LaneHead | undefined) => head !== undefined && !isStuck(head, headOf);
  return lanes.find(({ lane }) => moves(headOf(lane)))?.lane ?? null;
}

/** The lane that a command about this customer has to wait for, when the cloud hasn't heard of them in full yet. */
export function laneToWaitFor(db: LocalDb, customerId: string): string | null {
  const lane = currentCustomerId(customerId);
  return hasUnsettledCommands(db, lane) ? lane : null;
}

/**
 * The order that a report on a payment's document has to wait for: a printer is faster than the queue, and the cloud
 * refuses what it hears of a payment before the payment itself.
 */
export function paymentLaneToWaitFor(db: LocalDb, paymentId: string): string | null {
  const payment = readLocalPayment(db, paymentId);
  return payment?.syncedAt === null ? payment.orderId : null;
}
