import type { LocalDb, SqlValue } from '../../store/local-db';
import {
  ENTRIES_WITH_CLOSING,
  ENTRIES_WITH_COPY,
  LEDGER_ENTRIES,
  type FiscalKind,
  type PrintLedgerEntry,
  type PrintLedgerStatus,
  type ServerClosing,
} from './ledger-entry';

const OLDEST_FIRST = 'ORDER BY created_at, id';
const FISCAL = `kind IN ('receipt', 'void')`;

const entries = (db: LocalDb, which: string, values?: readonly SqlValue[]): PrintLedgerEntry[] =>
  db.all(`${LEDGER_ENTRIES.select} WHERE ${which}`, values).map(LEDGER_ENTRIES.decode);

export const ledgerEntry = (db: LocalDb, id: string): PrintLedgerEntry | null => entries(db, 'id = ?', [id])[0] ?? null;

export const ledgerIsAwaitingAdmitted = (db: LocalDb, id: string): boolean =>
  db.all(`SELECT 1 FROM print_ledger WHERE id = ? AND status = 'queued' AND admitted_at NOT NULL`, [id]).length > 0;

/** In the order in which they print. */
export const ledgerQueued = (db: LocalDb) =>
  entries(db, `status = 'queued' ORDER BY urgent_at IS NULL, urgent_at, created_at, id`);

/** The payload of a document of another location names that. */
export const OF_LOCATION = `COALESCE(CASE WHEN json_valid(payload) THEN json_extract(payload, '$.locationId') END, ?1) = ?1`;

export const ledgerQueuedFiscal = (db: LocalDb, locationId: string): string[] =>
  db
    .all<{ id: string }>(`SELECT id FROM print_ledger WHERE status = 'queued' AND ${FISCAL} AND ${OF_LOCATION}`, [
      locationId,
    ])
    .map(({ id }) => id);

export const ledgerQueuedRecent = (db: LocalDb, limit: number) =>
  entries(db, `status = 'queued' ORDER BY job_at DESC, id DESC LIMIT ?`, [limit]);

const withStatus = (status: PrintLedgerStatus) => (db: LocalDb) => entries(db, `status = ? ${OLDEST_FIRST}`, [status]);

export const ledgerFailed = withStatus('failed');
export const ledgerNeedsCheck = withStatus('needs_check');
export const ledgerPrinting = withStatus('printing');

export const ledgerOpenVoids = (db: LocalDb) =>
  entries(db, `kind = 'void' AND status IN ('queued', 'printing', 'failed', 'needs_check')`);

export const ledgerPendingCopies = (db: LocalDb) =>
  entries(db, `kind = 'courtesy_copy' AND status IN ('queued', 'printing') ${OLDEST_FIRST}`);

/** Fiscal documents on paper whose numbers the cloud doesn't have. */
export const ledgerNotUploaded = (db: LocalDb) =>
  entries(db, `status = 'completed' AND uploaded_at IS NULL AND ${FISCAL} ${OLDEST_FIRST}`);

/** The location's fiscal documents recorded within the time that no printer has taken yet; `to` null is open. */
export const ledgerUnsentFiscal = (db: LocalDb, locationId: string, from: string, to: string | null) =>
  entries(
    db,
    `status IN ('queued', 'failed') AND ${FISCAL} AND ${OF_LOCATION}
      AND created_at >= ?2 AND (?3 IS NULL OR created_at < ?3) ${OLDEST_FIRST}`,
    [locationId, from, to],
  );

export interface FiscalRow extends ServerClosing {
  entry: PrintLedgerEntry;
}

/**
 * In the order in which the printer got them. Of the first that a new printer issues, somebody may have typed the numbers off
 * the paper before the till knew whose they are: those have the serial number alone.
 */
export const ledgerFiscalRowsOn = (db: LocalDb, printerId: string, serial: string | null = null): FiscalRow[] =>
  db
    .all(
      `${ENTRIES_WITH_CLOSING.select} WHERE (printer_id = ? OR printer_id IS NULL AND printer_serial = ?) AND ${FISCAL}
        ORDER BY sent_at, created_at, id`,
      [printerId, serial],
    )
    .map((row) => {
      const { completedBy, serverCloseReason, ...entry } = ENTRIES_WITH_CLOSING.decode(row);
      return { entry, completedBy, serverCloseReason };
    });

export interface LastFiscalDocument {
  zRepNumber: string;
  fiscalNumber: string;
  printerSerial: string;
}

export const ledgerLastFiscalOnPrinter = (db: LocalDb, printerId: string): LastFiscalDocument | null =>
  db.all<LastFiscalDocument>(
    `SELECT z_rep_number AS zRepNumber, fiscal_number AS fiscalNumber, printer_serial AS printerSerial
      FROM print_ledger
      WHERE printer_id = ? AND status = 'completed' AND z_rep_number <> '' AND fiscal_number <> '' AND printer_serial <> ''
      ORDER BY completed_at DESC, id DESC LIMIT 1`,
    [printerId],
  )[0] ?? null;

/** The other document that this paper belongs to. Printers write their numbers with or without zeros before them. */
export const ledgerOtherWithNumbers = (
  db: LocalDb,
  id: string,
  {
    printerSerialNumber,
    zRepNumber,
    fiscalNumber,
  }: Record<'printerSerialNumber' | 'zRepNumber' | 'fiscalNumber', string>,
): PrintLedgerEntry | null =>
  entries(
    db,
    `id <> ? AND status = 'completed' AND ${FISCAL} AND UPPER(REPLACE(printer_serial, ' ', '')) = ?
      AND CAST(z_rep_number AS INTEGER) = CAST(? AS INTEGER) AND CAST(fiscal_number AS INTEGER) = CAST(? AS INTEGER)`,
    [id, printerSerialNumber, zRepNumber, fiscalNumber],
  )[0] ?? null;

/** When the first document of the day with this Z number came out of the printer; null when the till printed none. */
export const ledgerDayBegan = (db: LocalDb, printerId: string, zNumber: number): string | null =>
  db.all<{ began: string | null }>(
    `SELECT MIN(completed_at) AS began FROM print_ledger
      WHERE printer_id = ?1 AND status = 'completed' AND ${FISCAL} AND CAST(z_rep_number AS INTEGER) = ?2
        AND (?3 IS NULL OR printer_serial = ?3)`,
    [printerId, zNumber, ledgerLastFiscalOnPrinter(db, printerId)?.printerSerial ?? null],
  )[0]!.began;

export interface PendingDigitalCopy {
  entry: PrintLedgerEntry;
  pendingSince: string;
}

export const ledgerDigitalCopiesPending = (db: LocalDb): PendingDigitalCopy[] =>
  db
    .all(
      `${ENTRIES_WITH_COPY.select} WHERE digital_copy_pending_since NOT NULL ORDER BY digital_copy_pending_since, id`,
    )
    .map((row) => {
      const { digitalCopyPendingSince: pendingSince, ...entry } = ENTRIES_WITH_COPY.decode(row);
      return { entry, pendingSince: pendingSince! };
    });

export interface DigitalCopyFailure {
  id: string;
  kind: FiscalKind;
  subjectId: string;
  fiscalNumber: string | null;
  failedAt: string;
  reason: string;
}

export const ledgerDigitalCopyFailures = (db: LocalDb, since: string) =>
  db.all<DigitalCopyFailure>(
    `SELECT id, CASE kind WHEN 'void' THEN 'void' ELSE 'receipt' END AS kind, subject_id AS subjectId,
        fiscal_number AS fiscalNumber, digital_copy_failed_at AS failedAt, COALESCE(digital_copy_error, '') AS reason
      FROM print_ledger WHERE digital_copy_failed_at >= ? ORDER BY digital_copy_failed_at DESC, id`,
    [since],
  );

export interface LedgerCounts {
  completed: number;
  failed: number;
  queued: number;
  needsCheck: number;
}

/** Asked all the time for the hub's badges: the database counts along, so nothing is counted here. */
export function ledgerCounts(db: LocalDb): LedgerCounts {
  const rows = db.all<{ status: string; n: number }>('SELECT status, n FROM print_ledger_status_count');
  const count = (status: PrintLedgerStatus) => Number(rows.find((row) => row.status === status)?.n ?? 0);
  return {
    completed: count('completed'),
    failed: count('failed'),
    queued: count('queued'),
    needsCheck: count('needs_check'),
  };
}

/** The completed jobs that may be deleted at any time, and how many are fiscal and stay. */
export function ledgerCompletedSplit(db: LocalDb): { deletable: readonly string[]; kept: number } {
  const completed = db.all<{ id: string; isFiscal: number }>(
    `SELECT id, ${FISCAL} AS isFiscal FROM print_ledger WHERE status = 'completed'`,
  );
  const deletable = completed.flatMap(({ id, isFiscal }) => (isFiscal ? [] : id));
  return { deletable, kept: completed.length - deletable.length };
}
