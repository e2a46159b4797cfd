import type { LocalDb } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import type { FiscalKind } from './ledger-entry';

/** The document's digital copy is being asked of its printer. One that was given up is never asked for again. */
export function ledgerMarkDigitalCopyPending(db: LocalDb, id: string, since: string): void {
  db.run(
    `UPDATE print_ledger SET digital_copy_pending_since = ?
      WHERE id = ? AND digital_copy_pending_since IS NULL AND digital_copy_failed_at IS NULL`,
    [since, id],
  );
}

/** False when nobody was waiting for it any more. */
export function ledgerMarkDigitalCopyCollected(db: LocalDb, kind: FiscalKind, subjectId: string): boolean {
  const collected = db.run(
    `UPDATE print_ledger SET digital_copy_pending_since = NULL
      WHERE kind = ? AND subject_id = ? AND digital_copy_pending_since NOT NULL`,
    [kind, subjectId],
  );
  return collected === 1;
}

/** False when it was given up before or, with `onlyIfPending`, when nobody was waiting for it. */
export function ledgerMarkDigitalCopyFailed(
  db: LocalDb,
  kind: FiscalKind,
  subjectId: string,
  reason: string,
  failedAt: string,
  onlyIfPending = false,
): boolean {
  const failed = db.run(
    `UPDATE print_ledger
      SET digital_copy_failed_at = ?, digital_copy_error = ?, digital_copy_pending_since = NULL, updated_at = ?
      WHERE kind = ? AND subject_id = ? AND digital_copy_failed_at IS NULL
        ${onlyIfPending ? 'AND digital_copy_pending_since NOT NULL' : ''}`,
    [failedAt, reason, houseInstant(), kind, subjectId],
  );
  return failed === 1;
}
