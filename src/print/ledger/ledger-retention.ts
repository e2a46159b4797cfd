import type { LocalDb } from '../../store/local-db';
import { LEDGER_COMPACTED_PAYLOAD } from './upload-marks';

/** How long completed jobs stay to be looked up. */
export const LEDGER_RETENTION_DAYS = 7;
/** A step is a short transaction: between two of them the till answers a finger. */
export const LEDGER_PURGE_BATCH = 500;

const DAY_MS = 24 * 60 * 60 * 1000;

/** One step. Fewer deleted than `batch` means that nothing expired is left. */
export function ledgerPurgeExpired(db: LocalDb, now: Date, batch = LEDGER_PURGE_BATCH): number {
  const cutOff = new Date(now.getTime() - LEDGER_RETENTION_DAYS * DAY_MS).toISOString();
  const purge = (which: string, limit: number) =>
    db.run(
      `DELETE FROM print_ledger WHERE id IN (
        SELECT id FROM print_ledger WHERE status IN ('completed', 'cleared') AND ${which} AND completed_at < ? LIMIT ?)`,
      [cutOff, limit],
    );
  return db.transaction(() => {
    // A fiscal document stays until the cloud has its numbers.
    const fiscal = purge(`kind IN ('receipt', 'void') AND uploaded_at NOT NULL`, batch);
    return fiscal + purge(`kind IN ('order_ticket', 'course', 'courtesy_copy')`, batch - fiscal);
  });
}

/**
 * Takes them off the list, whatever their age; fiscal documents stay, and so does what isn't among `ids` when they are given.
 * Answers how many went.
 */
export const ledgerDeleteCompleted = (db: LocalDb, ids?: readonly string[]): number =>
  db.run(
    `UPDATE print_ledger SET status = 'cleared', payload = '${LEDGER_COMPACTED_PAYLOAD}'
      WHERE status = 'completed' AND kind NOT IN ('receipt', 'void')
        AND (?1 IS NULL OR id IN (SELECT value FROM json_each(?1)))`,
    [ids ? JSON.stringify(ids) : null],
  );
