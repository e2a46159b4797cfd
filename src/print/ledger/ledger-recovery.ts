import type { LocalDb } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import { LEDGER_REASON_INTERRUPTED, LEDGER_REASON_SERVER_UNCERTAIN } from './ledger-reasons';
import type { PrintLedgerEntry } from './ledger-entry';
import { ledgerCounts, ledgerPrinting } from './ledger-reads';

/** What the ledger once noted of a document that the hub was asked to print, when no answer came. */
const HANDOVER_UNANSWERED = 'non si sa se lo stampa l’hub: passaglielo di nuovo';

/**
 * For jobs that were printing when the app was closed, or that nobody holds any more. A sheet prints again: better twice
 * than a table that waits for nothing. A fiscal document may have been issued, and somebody has to look.
 */
export function ledgerRecoverOnBoot(
  db: LocalDb,
  interrupted: readonly Pick<PrintLedgerEntry, 'id'>[] = ledgerPrinting(db),
): { requeued: number; needsCheck: number } {
  const ids = JSON.stringify(interrupted.map(({ id }) => id));
  const recover = (set: string, which: string) =>
    db.run(
      `UPDATE print_ledger SET ${set}, error = COALESCE(error, '${LEDGER_REASON_INTERRUPTED}'), updated_at = ?
        WHERE status = 'printing' AND ${which} AND id IN (SELECT value FROM json_each(?))`,
      [houseInstant(), ids],
    );
  return db.transaction(() => {
    const needsCheck = recover(`status = 'needs_check', needs_check_cause = NULL`, `kind IN ('receipt', 'void')`);
    db.run(`UPDATE print_ledger SET error = ? WHERE status = 'failed' AND error = ?`, [
      LEDGER_REASON_SERVER_UNCERTAIN,
      HANDOVER_UNANSWERED,
    ]);
    recover(`status = 'queued'`, `kind NOT IN ('receipt', 'void')`);
    return { requeued: ledgerCounts(db).queued, needsCheck };
  });
}
