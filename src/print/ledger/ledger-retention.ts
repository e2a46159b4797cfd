import type { LocalDb } from '../../store/local-db';
import { LEDGER_COMPACTED_PAYLOAD } from './upload-marks';

/** How long completed jobs stay to be looked up. */
export const LEDGER_RETENTION_DAYS = 7;
/** A step is a short transaction: between two of them the till answers a finger. */
export const LEDGER_PURGE_BATCH = 500;

const DAY_MS = 24 * 60 * 60 * 1000;

/**
 * Each printer's latest fiscal day may still be open, however long the house has been closed: the printer is held against
 * what this till knows of it.
 */
const LATEST_DAYS = `
  latest AS (
    SELECT printer_id, CAST(z_rep_number AS INTEGER) AS z, MAX(sent_at) FROM print_ledger
      WHERE status = 'completed' AND kind IN ('receipt', 'void') AND z_rep_number <> '' GROUP BY printer_id),
  latest_day AS MATERIALIZED (
    SELECT latest.printer_id, MIN(sent_at) AS began FROM latest JOIN print_ledger AS document
        ON document.printer_id = latest.printer_id AND CAST(document.z_rep_number AS INTEGER) = latest.z
      WHERE document.status = 'completed' AND document.kind IN ('receipt', 'void') GROUP BY latest.printer_id)`;
const BEFORE_LATEST_DAY = `NOT EXISTS (
  SELECT 1 FROM latest_day WHERE latest_day.printer_id = print_ledger.printer_id AND began <= print_ledger.sent_at)`;

/** One step. Fewer deleted than `batch` means that nothing expired is left. */
export function ledgerPurgeExpired(db: LocalDb, now: Date, batch = LEDGER_PURGE_BATCH): number {
  const cutOff = new Date(now.getTime() - LEDGER_RETENTION_DAYS * DAY_MS).toISOString();
  const purge = (which: string, limit: number) =>
    db.run(
      `WITH ${LATEST_DAYS}
      DELETE FROM print_ledger WHERE id IN (
        SELECT id FROM print_ledger WHERE status IN ('completed', 'cleared') AND ${which} AND completed_at < ? LIMIT ?)`,
      [cutOff, limit],
    );
  return db.transaction(() => {
    // A fiscal document stays until the cloud has its numbers.
    const fiscal = purge(`kind IN ('receipt', 'void') AND uploaded_at NOT NULL AND ${BEFORE_LATEST_DAY}`, batch);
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
