import { houseInstant } from '../../../store/server-clock';
import type { LocalDb } from '../../../store/local-db';
import { discardCommandsWith, discardFlaggedAs } from '../../outbox/queue/command-moves';
import { PAYMENT_RETURNED_RULE, UNSETTLED } from '../../outbox/queue/command-state';
import { paymentKeyOf } from '../payment-key';

/**
 * The guest has the money back. The cloud never hears of the payment, nor of its receipt and what voids it. Runs in the
 * transaction that has the receipt voided.
 */
export function returnPayment(db: LocalDb, { id, variables }: { id: string; variables: string }): void {
  const paymentId = paymentKeyOf(variables)!;
  discardFlaggedAs(db, id, PAYMENT_RETURNED_RULE);
  // Its charge goes back at the terminal, and must not be taken for one that nobody has recorded.
  db.run(
    `UPDATE card_tx SET record_dismissed_at = COALESCE(record_dismissed_at, ?2)
      WHERE id = ?1 OR payment_id = ?1 OR id = (SELECT card_tx_id FROM local_payment WHERE id = ?1)`,
    [paymentId, houseInstant()],
  );
  db.run('DELETE FROM local_payment WHERE id = ? AND synced_at IS NULL', [paymentId]);
  const reports = db.all<{ id: string }>(
    `SELECT id FROM outbox_command WHERE state IN ${UNSETTLED} AND order_id IN (?1, 'urgent:' || ?1, 'digitalcopy:' || ?1)`,
    [paymentId],
  );
  discardCommandsWith(
    db,
    reports.map((report) => report.id),
    `${PAYMENT_RETURNED_RULE}: ${paymentId}`,
  );
}

export const isPaymentReturned = (db: LocalDb, paymentId: string): boolean =>
  db.all(
    `SELECT 1 FROM outbox_command WHERE state = 'discarded' AND rule = '${PAYMENT_RETURNED_RULE}' AND instr(variables, ?)`,
    [JSON.stringify(paymentId)],
  ).length > 0;
