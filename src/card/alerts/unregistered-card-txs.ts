import type { LocalDb } from '../../store/local-db';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { isGivenBack, paymentsOf } from '../../store/settings/unregistered-card-marker';
import { UNSETTLED } from '../../sync/outbox/queue/command-state';
import { cardTxById, unknownTxs, type CardTx } from '../ledger/card-tx';

/** An approved charge of an order without a payment that counts. */
export interface UnregisteredCardTx {
  tx: CardTx;
  /** Why the cloud refused the payment, when there was one. */
  refusedRule: string | null;
}

/** The till asks what becomes of the payment itself, and two answers to one question would part it from the charge. */
const UNDECIDED = `SELECT id FROM outbox_command WHERE state IN ${UNSETTLED} AND kind = 'recordPayment'`;

/** Which rows of the charges, standing as `tx`, have no payment that counts. */
export const isUnregistered = (tx: string): string =>
  `${tx}.state = 'approved' AND ${tx}.kind = 'payment' AND ${tx}.order_id IS NOT NULL AND ${tx}.record_dismissed_at IS NULL
    AND ${tx}.rowid > (SELECT CAST(value AS INTEGER) FROM local_setting
      WHERE key = '${SETTING_KEYS.unregisteredCardAfterRowid}')
    AND NOT ${isGivenBack(tx)}
    AND NOT EXISTS (SELECT 1 FROM ${paymentsOf(tx)}
      AND (refused_rule IS NULL OR refused_command_id IN (${UNDECIDED})))`;

/** Oldest first. */
export const unregisteredCardTxs = (db: LocalDb): UnregisteredCardTx[] =>
  db
    .all<{ id: string; refusedRule: string | null }>(
      `SELECT id, (SELECT MAX(refused_rule) FROM ${paymentsOf('card_tx')}) AS refusedRule FROM card_tx
        WHERE ${isUnregistered('card_tx')} ORDER BY rowid`,
    )
    .flatMap(({ id, refusedRule }) => {
      const tx = cardTxById(db, id);
      return tx ? [{ tx, refusedRule }] : [];
    });

/**
 * The charges about which somebody has to say whether the guest has paid. Where the payment was recorded first, nobody is
 * charged again: it is enough to have seen the terminal, unless the till went dark before the amount got there.
 */
export const unclearCardTxs = (db: LocalDb): CardTx[] =>
  unknownTxs(db).filter(
    ({ orderId, paymentId, unknownReason }) =>
      orderId !== null && (paymentId === null || unknownReason === 'app_restart'),
  );

/** Somebody settles the difference by hand. The charge itself stays as it is. */
export const dismissUnregisteredCardTx = (db: LocalDb, txId: string, at: string): boolean =>
  db.run('UPDATE card_tx SET record_dismissed_at = ? WHERE id = ? AND record_dismissed_at IS NULL', [at, txId]) > 0;
