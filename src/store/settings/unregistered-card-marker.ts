import type { LocalDb } from '../local-db';
import { SETTING_KEYS } from './setting-keys';

/** The payments that a row of the charges, standing as `tx`, belongs to. */
export const paymentsOf = (tx: string): string =>
  `local_payment WHERE (id IN (${tx}.id, ${tx}.payment_id) OR card_tx_id = ${tx}.id)`;

export const isGivenBack = (tx: string): string =>
  `EXISTS (SELECT 1 FROM card_tx AS reversal
    WHERE reversal.reversal_of = ${tx}.id AND reversal.kind = 'reversal' AND reversal.state = 'approved')`;

/**
 * The alert for approved charges without a payment looks only at card rows past this marker. A wipe takes it away with
 * everything else, and without it no charge would ever be missed: the start puts it back, and so does a wipe that the
 * app goes on after.
 */
export function ensureUnregisteredCardMarker(db: LocalDb): void {
  db.run(`INSERT OR IGNORE INTO local_setting (key, value) VALUES (?, '0')`, [SETTING_KEYS.unregisteredCardAfterRowid]);
}

/** SQLite hands out the row numbers of a deleted tail again: call this after deleting card rows, in the same transaction. */
export function lowerUnregisteredCardMarker(db: LocalDb): void {
  db.run(
    `UPDATE local_setting SET value = (SELECT COALESCE(MAX(rowid), 0) FROM card_tx)
      WHERE key = ? AND CAST(value AS INTEGER) > (SELECT COALESCE(MAX(rowid), 0) FROM card_tx)`,
    [SETTING_KEYS.unregisteredCardAfterRowid],
  );
}

/** The cloud never refuses a payment that it has acknowledged. */
const IS_OVER = `(kind <> 'payment' OR order_id IS NULL OR state IN ('declined', 'aborted') OR record_dismissed_at IS NOT NULL
  OR EXISTS (SELECT 1 FROM ${paymentsOf('card_tx')} AND synced_at IS NOT NULL) OR ${isGivenBack('card_tx')})`;

/**
 * Moves the marker up to the first charge that may still turn out to have no payment, so that the alert, which looks again
 * after every change, doesn't go through a whole season each time.
 */
export function raiseUnregisteredCardMarker(db: LocalDb): void {
  db.run(
    `UPDATE local_setting SET value = COALESCE(
        (SELECT rowid - 1 FROM card_tx WHERE rowid > CAST(value AS INTEGER) AND NOT ${IS_OVER} ORDER BY rowid LIMIT 1),
        (SELECT MAX(rowid) FROM card_tx), value)
      WHERE key = ?`,
    [SETTING_KEYS.unregisteredCardAfterRowid],
  );
}
