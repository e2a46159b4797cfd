import type { LocalDb } from '../local-db';
import { SETTING_KEYS } from './setting-keys';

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
