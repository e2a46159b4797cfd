import { OrderStatus } from '../../api/schema-enums';
import type { LocalDb } from '../local-db';
import { lowerUnregisteredCardMarker } from '../settings/unregistered-card-marker';
import { OPEN_ORDER_STATUS } from './work-order';

export const CLOSED_ORDER_RETENTION_MS = 7 * 24 * 60 * 60 * 1000;
/** Bounds how long one pruning holds up the till. */
export const CLOSED_ORDER_PRUNE_BATCH = 500;

/** Many ids are one parameter, so that the statement stays prepared. */
const GIVEN_IDS = '(SELECT value FROM json_each(?))';
const idList = (rows: readonly { id: string }[]) => JSON.stringify(rows.map(({ id }) => id));

const NOTHING_TO_SEND = `NOT EXISTS (
  SELECT 1 FROM outbox_command WHERE order_id = work_order.id AND state NOT IN ('done', 'discarded'))`;

/** Takes away the canceled orders that the cloud has archived, and answers how many there were. */
export function removeArchivedCanceledOrders(db: LocalDb, orderIds: readonly string[]): number {
  if (orderIds.length === 0) return 0;
  return db.transaction(() => {
    let removed = 0;
    for (const orderId of orderIds) {
      const deleted = db.run(`DELETE FROM work_order WHERE id = ? AND status = ? AND ${NOTHING_TO_SEND}`, [
        orderId,
        OrderStatus.Canceled,
      ]);
      if (deleted === 0) continue;
      db.run('DELETE FROM server_order_payments WHERE order_id = ?', [orderId]);
      removed += 1;
    }
    return removed;
  });
}

// By name, because an index finds a status and not its absence.
const SETTLED_STATUSES = Object.values(OrderStatus).filter((status) => status !== OPEN_ORDER_STATUS);

const PRUNABLE = `SELECT id FROM work_order
  WHERE status IN (${SETTLED_STATUSES.map(() => '?').join(', ')}) AND local_updated_at < ?
    AND ${NOTHING_TO_SEND}
    AND NOT EXISTS (SELECT 1 FROM local_payment WHERE order_id = work_order.id AND synced_at IS NULL)
    AND NOT EXISTS (
      SELECT 1 FROM card_tx WHERE order_id = work_order.id AND state NOT IN ('approved', 'declined', 'aborted'))
  LIMIT ?`;

/**
 * Forgets orders that ended a week ago and of which nothing is left to settle, with their payments and the charges that
 * paid them; answers how many there were. What is beyond the limit waits for the next call.
 */
export function pruneClosedOrders(db: LocalDb, nowMs: number, limit = CLOSED_ORDER_PRUNE_BATCH): number {
  const cutoff = new Date(nowMs - CLOSED_ORDER_RETENTION_MS).toISOString();
  return db.transaction(() => {
    const orders = db.all<{ id: string }>(PRUNABLE, [...SETTLED_STATUSES, cutoff, limit]);
    if (orders.length === 0) return 0;
    const orderIds = idList(orders);
    deleteChargesOf(db, orderIds);
    for (const table of ['local_payment', 'server_order_payments']) {
      db.run(`DELETE FROM ${table} WHERE order_id IN ${GIVEN_IDS}`, [orderIds]);
    }
    return db.run(`DELETE FROM work_order WHERE id IN ${GIVEN_IDS}`, [orderIds]);
  });
}

/** The charges that the orders' payments name or that name them, and their reversals. */
function deleteChargesOf(db: LocalDb, orderIds: string): void {
  const payments = db.all<{ id: string; cardTxId: string | null }>(
    `SELECT id, card_tx_id AS cardTxId FROM local_payment WHERE order_id IN ${GIVEN_IDS}`,
    [orderIds],
  );
  if (payments.length === 0) return;
  const paymentIds = idList(payments);
  const chargeIds = JSON.stringify(payments.flatMap(({ id, cardTxId }) => (cardTxId === null ? id : [id, cardTxId])));
  const charges = db.all<{ id: string }>(
    `SELECT id FROM card_tx WHERE id IN ${GIVEN_IDS} OR payment_id IN ${GIVEN_IDS}`,
    [chargeIds, paymentIds],
  );
  if (charges.length === 0) return;
  const ids = idList(charges);
  db.run(`DELETE FROM card_tx WHERE id IN ${GIVEN_IDS} OR (kind = 'reversal' AND reversal_of IN ${GIVEN_IDS})`, [
    ids,
    ids,
  ]);
  lowerUnregisteredCardMarker(db);
}
