import { isUploadableKind } from '../../../src/print/ledger/ledger-entry';
import { answerToFiscalNumbers } from '../../../src/print/receipts/paper-check/typed-numbers';
import { ledgerEntry } from '../../../src/print/ledger/ledger-reads';
import type { LocalDb } from '../../../src/store/local-db';
import { MINUTE } from '../clockwork/timeline';
import type { Machine } from './machines';
import type { Printing } from './start-printing';

/** The till may find out by itself. */
const PATIENCE = 20 * MINUTE;

const digits = (number: unknown) => String(Number(number)).padStart(4, '0');

/** What the ledger has on paper, by closure and number. */
const knownDocuments = (db: LocalDb, printerId: string | null) =>
  new Set(
    db
      .all<{ z: string; number: string }>(
        `SELECT z_rep_number AS z, fiscal_number AS number FROM print_ledger
          WHERE fiscal_number NOT NULL AND printer_id IS ?`,
        [printerId],
      )
      .map(({ z, number }) => digits(z) + digits(number)),
  );

interface Cashier {
  db: LocalDb;
  stack: Printing['stack'];
}

/** Somebody looks at the paper for each document that the till isn't sure of, and has the others printed. */
export function attendTo(
  { db, stack }: Cashier,
  machineOf: (printerId: string | null) => Pick<Machine, 'memory'>,
  { isPatient = true } = {},
): void {
  const { ledger, receipts } = stack;
  for (const { id, kind, amountCents } of ledger.needsCheck()) {
    if (!isUploadableKind(kind)) {
      // The cook has the sheet.
      ledger.markCompleted(id);
      continue;
    }
    const { sentAt, printerId } = ledgerEntry(db, id)!;
    if (isPatient && Date.now() - Date.parse(sentAt ?? '') < PATIENCE) continue;
    const known = knownDocuments(db, printerId);
    const { memory } = machineOf(printerId);
    const found = memory.documents.find(
      ({ zNumber, number, kind: printed, receipt }) =>
        printed === kind && receipt.totalCents === amountCents && !known.has(digits(zNumber) + digits(number)),
    );
    if (!found) {
      ledger.markQueued(id);
      continue;
    }
    const typed = {
      codeDigits: digits(found.zNumber) + digits(found.number),
      dateDigits: found.date,
      serial: memory.serialNumber,
    };
    ledger.markCompleted(id, answerToFiscalNumbers(typed, printerId === null ? null : ledger.lastFiscalOn(printerId))!);
  }
  for (const { id, kind } of ledger.failed()) {
    if (isUploadableKind(kind)) void receipts.printNow(id);
    else ledger.markQueued(id);
  }
}
