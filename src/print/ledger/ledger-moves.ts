import type { FiscalResult } from '../../printers/fiscal/documents/fiscal-result';
import type { LocalDb, SqlValue } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import { tillInstant } from '../../store/till-time';
import type { PrintLedgerEntry } from './ledger-entry';
import { WITHOUT_GIFT_CARD } from './gift-card-seal';
import { ledgerEntry, OF_LOCATION } from './ledger-reads';
import { LEDGER_REASON_SERVER_UNCERTAIN } from './ledger-reasons';
import { isOfLaterPrint, noteTwiceIssued } from './twice-issued';
import { voidedSaleOf } from './voided-sale';

// Every move names in its own statement the states it may start from, so whatever settled a job in the meantime stands.
// ?1 is the job and ?2 the present; what a move brings along follows.

export type FiscalNumbers = Pick<FiscalResult, 'fiscalNumber' | 'zRepNumber' | 'fiscalDate' | 'printerSerialNumber'>;

const NOT_COMPLETED = `status NOT IN ('completed', 'cleared')`;

/**
 * Right before a printer gets it. A fiscal document starts only from the queue: one that is anywhere else may be on paper
 * already. A sheet moves again with each of its copies and retries.
 */
export function ledgerMarkPrinting(db: LocalDb, id: string, printerId: string | null = null): void {
  db.transaction(() => {
    const sale = voidedSaleOf(db, id);
    move(
      db,
      'markPrinting',
      id,
      `(status = 'queued' OR (${NOT_COMPLETED} AND kind NOT IN ('receipt', 'void')))`,
      `status = 'printing', attempts = attempts + 1, sent_at = ?7, printer_id = COALESCE(?3, printer_id),
       amount_cents = COALESCE(amount_cents, ?4),
       void_of_z = COALESCE(?5, void_of_z), void_of_number = COALESCE(?6, void_of_number)`,
      // Whoever checks the printer goes by the order of these, whatever the device's clock does.
      [printerId, sale?.amountCents ?? null, sale?.zNumber ?? null, sale?.number ?? null, tillInstant(db)],
    );
  });
}

const COMPLETED = `status = 'completed', completed_at = ?2, error = NULL, payload = ${WITHOUT_GIFT_CARD},
  fiscal_number = COALESCE(?3, fiscal_number), z_rep_number = COALESCE(?4, z_rep_number),
  fiscal_date = COALESCE(?5, fiscal_date), printer_serial = COALESCE(?6, printer_serial)`;

const cells = ({ fiscalNumber, zRepNumber, fiscalDate, printerSerialNumber }: FiscalNumbers) => [
  fiscalNumber ?? null,
  zRepNumber ?? null,
  fiscalDate ?? null,
  printerSerialNumber ?? null,
];

export function ledgerMarkCompleted(db: LocalDb, id: string, numbers: FiscalNumbers = {}): void {
  move(db, 'markCompleted', id, NOT_COMPLETED, COMPLETED, cells(numbers));
}

const LAST_WITH_SERIAL = `status = 'completed' AND printer_serial <> '' ORDER BY completed_at DESC LIMIT 1`;

/**
 * Somebody has read another printer's serial number off the paper, as after the hub has moved: the document is that one's,
 * and says nothing of the printer that this till had tried. Answers whether it is another's.
 */
export function ledgerLeaveToPrinterOf(db: LocalDb, id: string, serial: string): boolean {
  const left = db.run(
    `UPDATE print_ledger SET printer_id =
        (SELECT printer_id FROM print_ledger WHERE printer_serial = ?2 AND printer_id NOT NULL AND ${LAST_WITH_SERIAL})
      WHERE id = ?1 AND ?2 <> (SELECT printer_serial FROM print_ledger AS printed
        WHERE printed.printer_id = print_ledger.printer_id AND ${LAST_WITH_SERIAL})`,
    [id, serial],
  );
  return left > 0;
}

/** The cloud knows how the document ended: there is nothing to tell it any more. */
export function ledgerMarkCompletedByServer(
  db: LocalDb,
  id: string,
  reason: 'issued' | 'discarded',
  numbers: FiscalNumbers = {},
): void {
  const set = `${COMPLETED}, completed_by = 'server', server_close_reason = ?7,
    uploaded_at = COALESCE(uploaded_at, ?2), upload_error = NULL`;
  const from = `status IN ('queued', 'failed', 'needs_check')`;
  const serial = numbers.printerSerialNumber;
  db.transaction(() => {
    const before = ledgerEntry(db, id);
    const isInDoubt = before?.kind === 'receipt' && before.status === 'needs_check';
    const isAnothers = serial !== undefined && ledgerLeaveToPrinterOf(db, id, serial);
    move(db, 'markCompletedByServer', id, from, set, [...cells(numbers), reason]);
    if (isInDoubt && (isAnothers || isOfLaterPrint(db, before, numbers))) noteTwiceIssued(db, before);
  });
}

export function ledgerMarkFailed(db: LocalDb, id: string, error: string): void {
  move(db, 'markFailed', id, NOT_COMPLETED, `status = 'failed', error = ?3`, [error]);
}

/** As if it had just been asked for. */
export function ledgerMarkQueued(db: LocalDb, id: string): void {
  move(db, 'markQueued', id, NOT_COMPLETED, `status = 'queued', error = NULL, admitted_at = NULL, attempts = 0`);
}

/** The printer certainly didn't print it. */
export function ledgerMarkBackToQueue(db: LocalDb, id: string, error: string): void {
  move(db, 'markBackToQueue', id, `status = 'printing'`, `status = 'queued', error = ?3`, [error]);
}

/** The operator wants it, however old it is. */
export function ledgerMarkPrintNow(db: LocalDb, id: string, payload: string | null = null): void {
  const set = `status = 'queued', error = NULL, admitted_at = ?2, attempts = 0, payload = COALESCE(?3, payload)`;
  move(db, 'markPrintNow', id, `status = 'failed'`, set, [payload]);
}

export function ledgerMarkNeedsCheck(
  db: LocalDb,
  id: string,
  error: string | null = null,
  cause: string | null = null,
): void {
  const set = `status = 'needs_check', error = COALESCE(?3, error), needs_check_cause = ?4`;
  move(db, 'markNeedsCheck', id, `status NOT IN ('completed', 'needs_check')`, set, [error, cause]);
}

/** The printer's own counters say that it didn't come out. Sent again since, it may be on another printer's paper. */
export function ledgerMarkRequeuedByCheck(
  db: LocalDb,
  { id, sentAt }: Pick<PrintLedgerEntry, 'id' | 'sentAt'>,
  error: string,
): void {
  const set = `status = 'queued', error = ?3, admitted_at = COALESCE(admitted_at, ?2)`;
  move(db, 'markRequeuedByCheck', id, `status = 'needs_check' AND sent_at IS ?4`, set, [error, sentAt]);
}

/** The location's hub is asked to print it: it must not come out here, too, whatever happens to this till until the answer. */
export function ledgerMarkHandingOver(db: LocalDb, id: string): void {
  tryMove(db, id, `status IN ('queued', 'failed')`, `status = 'failed', error = ?3`, [LEDGER_REASON_SERVER_UNCERTAIN]);
}

/** The hub won't have it. The document is back where it was. */
export function ledgerMarkKept(
  db: LocalDb,
  { id, status, error }: Pick<PrintLedgerEntry, 'id' | 'status' | 'error'>,
): void {
  const from = `status = 'failed' AND error = '${LEDGER_REASON_SERVER_UNCERTAIN}'`;
  tryMove(db, id, from, `status = ?3, error = ?4`, [status, error]);
}

/** This till is the hub now, and nobody knows what the one before has printed of what was left to it. */
export function ledgerTakeBackRerouted(db: LocalDb, locationId: string): void {
  db.run(
    `UPDATE print_ledger SET status = 'failed', error = ?2, updated_at = ?3 WHERE status = 'rerouted' AND ${OF_LOCATION}`,
    [locationId, LEDGER_REASON_SERVER_UNCERTAIN, houseInstant()],
  );
}

/** Answers whether the hub has it now. */
export function ledgerMarkRerouted(db: LocalDb, id: string): boolean {
  tryMove(db, id, `status IN ('queued', 'failed')`, `status = 'rerouted'`);
  return db.all(`SELECT 1 FROM print_ledger WHERE id = ? AND status = 'rerouted'`, [id]).length > 0;
}

export function ledgerMarkRetrying(db: LocalDb, id: string, error: string): void {
  move(db, 'markRetrying', id, `status NOT IN ('completed', 'needs_check')`, `error = ?3`, [error]);
}

export function ledgerMarkAdmitted(db: LocalDb, id: string): void {
  move(db, 'markAdmitted', id, 'TRUE', `admitted_at = COALESCE(admitted_at, ?2)`);
}

/** Answers whether the receipt is one that goes before the others now. */
export function ledgerMarkUrgent(db: LocalDb, id: string, at: string): boolean {
  const waiting = `kind = 'receipt' AND status IN ('queued', 'failed')`;
  tryMove(db, id, `${waiting} AND urgent_at IS NULL`, `urgent_at = ?3`, [at]);
  return db.all(`SELECT 1 FROM print_ledger WHERE id = ? AND ${waiting} AND urgent_at NOT NULL`, [id]).length > 0;
}

export function ledgerSetAmountIfUnknown(db: LocalDb, id: string, cents: number): void {
  tryMove(db, id, 'amount_cents IS NULL', 'amount_cents = ?3', [cents]);
}

/** For a document that was completed before anybody knew its numbers. */
export function ledgerFillFiscalNumbers(db: LocalDb, id: string, numbers: FiscalNumbers): void {
  const set = `fiscal_number = ?3, z_rep_number = ?4, upload_error = NULL,
    fiscal_date = COALESCE(?5, fiscal_date), printer_serial = COALESCE(?6, printer_serial)`;
  move(db, 'fillFiscalNumbers', id, `status = 'completed' AND fiscal_number IS NULL`, set, cells(numbers));
}

function move(
  db: LocalDb,
  operation: string,
  id: string,
  from: string,
  set: string,
  values: readonly SqlValue[] = [],
): void {
  if (tryMove(db, id, from, set, values) === 0) throw unchanged(operation, id);
}

export const unchanged = (operation: string, job: string) =>
  new Error(`print ledger: ${operation} changed no row for job ${job}`);

const tryMove = (db: LocalDb, id: string, from: string, set: string, values: readonly SqlValue[] = []): number =>
  db.run(`UPDATE print_ledger SET ${set}, updated_at = ?2 WHERE id = ?1 AND ${from}`, [id, houseInstant(), ...values]);
