import type { LocalDb } from '../../store/local-db';
import { readOrder } from '../../store/orders/work-order';
import { noteOrdersTouched } from '../outbox/orders-touched';
import { UNSETTLED } from '../outbox/queue/command-state';

/** What to do about the id under which the cloud, or a mother till, answers for an order of this till. */
export type OrderIdAdoption =
  | { kind: 'none' }
  | { kind: 'rename'; from: string; to: string }
  /** The till has another order under that id already. */
  | { kind: 'collision'; from: string; to: string };

export function adoptionFor(db: LocalDb, orderId: string | null, answeredId: string): OrderIdAdoption {
  if (orderId === null || orderId === answeredId) return { kind: 'none' };
  const kind = readOrder(db, answeredId) === null ? 'rename' : 'collision';
  return { kind, from: orderId, to: answeredId };
}

/** Gives the order its new id wherever it is named. Runs in the transaction that settles the answer. */
export function adoptServerOrderId(db: LocalDb, from: string, to: string): void {
  // The order moves before its lines do.
  db.exec('PRAGMA defer_foreign_keys = ON');
  db.run('UPDATE work_order SET id = ?, previous_id = ? WHERE id = ?', [to, from, from]);
  db.run('UPDATE work_order_item SET order_id = ? WHERE order_id = ?', [to, from]);
  moveWhatNamesOrder(db, from, to);
  noteOrdersTouched([to]);
}

/** Puts the order into another one that stays as it is. Runs in the transaction that settles the answer. */
export function mergeOrderInto(db: LocalDb, from: string, to: string): void {
  moveWhatNamesOrder(db, from, to);
  // The guests sit at one table: whoever counted them there counted them all.
  db.run(
    `DELETE FROM work_order_item WHERE order_id = ? AND type = 'cover' AND EXISTS (
      SELECT 1 FROM work_order_item WHERE order_id = ? AND type = 'cover' AND status <> 'deleted')`,
    [from, to],
  );
  db.run('UPDATE work_order_item SET order_id = ? WHERE order_id = ?', [to, from]);
  db.run('DELETE FROM work_order WHERE id = ?', [from]);
  db.run('UPDATE work_order SET previous_id = ? WHERE id = ?', [from, to]);
}

function moveWhatNamesOrder(db: LocalDb, from: string, to: string): void {
  for (const table of ['local_payment', 'card_tx', 'divergence']) {
    db.run(`UPDATE ${table} SET order_id = ? WHERE order_id = ?`, [to, from]);
  }
  // An issue that the office already has about the other order stays the one about it.
  db.run(`UPDATE OR IGNORE device_issue SET source_key = ? WHERE source IN ('card', 'divergence') AND source_key = ?`, [
    to,
    from,
  ]);
  // A command that finds its line by the line's own id names no order, and the cloud would refuse it for naming one.
  db.run(
    `UPDATE outbox_command SET order_id = ?, variables = CASE WHEN json_valid(variables)
        THEN json_replace(variables, CASE kind WHEN 'createOrder' THEN '$.id' ELSE '$.orderId' END, ?)
        ELSE variables END
      WHERE order_id = ?`,
    [to, to, from],
  );
  db.run(`UPDATE outbox_command SET waits_for_lane = ? WHERE waits_for_lane = ? AND state IN ${UNSETTLED}`, [to, from]);
}
