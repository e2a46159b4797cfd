import { log } from '../../../src/platform/log';
import { isUploadableKind, type PrintLedgerEntry } from '../../../src/print/ledger/ledger-entry';
import { LEDGER_REASON_SERVER_UNCERTAIN } from '../../../src/print/ledger/ledger-reasons';
import { answerToFiscalNumbers, type TypedNumbers } from '../../../src/print/receipts/paper-check/typed-numbers';
import { ledgerEntry } from '../../../src/print/ledger/ledger-reads';
import type { LocalDb } from '../../../src/store/local-db';
import { houseNow } from '../../../src/store/server-clock';
import { takePrinterCertificate, unconfirmedPrinters } from '../../../src/store/settings/printer-certificates';
import type { Cloud } from '../../cloud/cloud';
import type { FiscalDocument } from '../../devices/fiscal-printer/fiscal-memory';
import { DAY, MINUTE } from '../clockwork/timeline';
import type { Machine } from './machines';
import type { Printing } from './start-printing';

/** The till may find out by itself. */
const PATIENCE = 20 * MINUTE;
/** Whoever had a document printed once more looks again after that, whatever the clocks of the tills say. */
const PRINTS_WITHIN = 5 * MINUTE;

const digits = (number: unknown) => String(Number(number)).padStart(4, '0');

/** What the tills and the office know of a printer's roll, by closure and number. */
function knownDocuments({ ledgers, cloud }: Pick<Colleagues, 'ledgers' | 'cloud'>, serial: string): Set<string> {
  const noted = ledgers().flatMap((db) =>
    db.all<{ z: string; number: string }>(
      `SELECT z_rep_number AS z, fiscal_number AS number FROM print_ledger
        WHERE fiscal_number NOT NULL AND printer_serial = ?`,
      [serial],
    ),
  );
  const recorded = [...cloud.state.receipts]
    .flatMap(({ numbers }) => numbers ?? [])
    .filter(({ printerSerial }) => printerSerial === serial)
    .map(({ zRepNumber, fiscalNumber }) => ({ z: zRepNumber, number: fiscalNumber }));
  return new Set([...noted, ...recorded].map(({ z, number }) => digits(z) + digits(number)));
}

/** What people who stand at several tills tell each other. */
export interface Colleagues {
  ledgers(): readonly LocalDb[];
  cloud: Cloud;
  isInKitchen(dish: string): boolean;
  /** The documents that somebody has printed once more, and when. */
  printedAgain: Map<string, number>;
}

interface Cashier extends Pick<Printing, 'stack' | 'hub'> {
  db: LocalDb;
}

/** It may have come out of a printer already. */
const isDoubtful = ({ error }: { error: string | null }) => error === LEDGER_REASON_SERVER_UNCERTAIN;

/** Who looked for it at the hub before has its numbers. */
function foundBefore({ ledgers }: Colleagues, id: string): TypedNumbers | null {
  const noted = ledgers().flatMap((db) => ledgerEntry(db, id) ?? []);
  const found = noted.find(({ status, fiscalDate }) => status === 'completed' && fiscalDate !== null);
  if (!found) return null;
  const { zRepNumber, fiscalNumber, fiscalDate, printerSerial } = found;
  return { codeDigits: digits(zRepNumber) + digits(fiscalNumber), dateDigits: fiscalDate!, serial: printerSerial! };
}

/** The first document that it can be, and that nobody knows for another. */
function foundOn(
  rolls: readonly Machine['memory'][],
  job: PrintLedgerEntry,
  colleagues: Colleagues,
): TypedNumbers | null {
  const { kind, amountCents, jobAt } = job;
  for (const { serialNumber, closures, documents, now } of rolls) {
    const known = knownDocuments(colleagues, serialNumber);
    const codeOf = ({ zNumber, number }: FiscalDocument) => digits(zNumber) + digits(number);
    const found = documents.find(
      (document) =>
        document.kind === kind &&
        // Only the hub before knows the amount of what it sold.
        (amountCents === null || document.receipt.totalCents === amountCents) &&
        // Nobody unrolls more than the last day of work, however often it was closed, and what is around the day that the till
        // names: without a line, one whose battery was empty may take today for yesterday. What another tablet sold without a
        // line has the day on which the cloud heard of it, which may be a week later.
        (document.zNumber >= closures ||
          isDoubtful(job) ||
          [now(), Date.parse(jobAt)].some((at) => Math.abs(at - document.at) < 1.5 * DAY)) &&
        !known.has(codeOf(document)),
    );
    if (found) return { codeDigits: codeOf(found), dateDigits: found.date, serial: serialNumber };
  }
  return null;
}

/** Somebody looks at the paper for each document that the till isn't sure of, and has the others printed. */
export function attendTo(
  { db, stack, hub }: Cashier,
  /** Of a printer, or of all in the house. */
  rollsOf: (printerId: string | null) => readonly Machine['memory'][],
  { isPatient, colleagues }: { isPatient: boolean; colleagues: Colleagues },
): void {
  const { ledger, receipts } = stack;
  const [{ now: wallClock }] = rollsOf(null) as [Machine['memory']];
  // Where another till is the hub now, it prints what this one couldn't.
  const drivesPrinters = hub.fiscalPrinters.length > 0;
  const havePrinted = (id: string) => {
    const isLeftToHub = ledgerEntry(db, id)!.kind === 'receipt' && !drivesPrinters;
    void (isLeftToHub ? receipts.reroute([id]) : receipts.printNow(id));
  };
  const printAgain = (id: string) => {
    log.info('somebody has it printed', id);
    colleagues.printedAgain.set(id, wallClock());
    if (ledgerEntry(db, id)!.status !== 'failed') ledger.markQueued(id);
    // The till may ask once more whether it is to print it.
    if (ledgerEntry(db, id)!.status === 'failed') havePrinted(id);
  };

  function lookForReceipt(job: PrintLedgerEntry): void {
    const { id, sentAt, printerId } = job;
    if (isPatient && houseNow().getTime() - Date.parse(sentAt ?? '') < PATIENCE) return;
    if (wallClock() - (colleagues.printedAgain.get(id) ?? -Infinity) < PRINTS_WITHIN) return;
    // The till asks the cloud before anybody has to look.
    const { status, numbers } = colleagues.cloud.state.receipts.get(id) ?? {};
    if (status === 'issued' && numbers) {
      return ledger.markRecordedOnServer(id, { ...numbers, printerSerialNumber: numbers.printerSerial });
    }
    const typed = foundBefore(colleagues, id) ?? foundOn(rollsOf(isDoubtful(job) ? null : printerId), job, colleagues);
    if (!typed) return printAgain(id);
    log.info('somebody has found it on the roll', id, typed.codeDigits);
    ledger.markCompleted(id, answerToFiscalNumbers(typed, printerId === null ? null : ledger.lastFiscalOn(printerId))!);
  }

  function lookForSheet({ id, payload }: PrintLedgerEntry): void {
    const { items = [] } = JSON.parse(payload) as { items?: { name: string }[] };
    const isThere = items.every(({ name }) => colleagues.isInKitchen(name));
    if (isThere) ledger.markCompleted(id);
    else ledger.markQueued(id);
  }

  // Everybody here has seen the new printer.
  for (const { id, certificate } of unconfirmedPrinters(db, hub.fiscalPrinters)) {
    takePrinterCertificate(db, id, certificate);
  }
  for (const { id, kind } of [...ledger.needsCheck(), ...ledger.failed().filter(isDoubtful)]) {
    (isUploadableKind(kind) ? lookForReceipt : lookForSheet)(ledgerEntry(db, id)!);
  }
  for (const { id, kind } of ledger.failed().filter((job) => !isDoubtful(job))) {
    if (!isUploadableKind(kind)) ledger.markQueued(id);
    // Its receipt's printer is another till's by now, or has broken down: it's to be taken back another way.
    else if (kind === 'void' && colleagues.printedAgain.has(id)) void receipts.discard(id, null);
    else if (kind === 'void') printAgain(id);
    else havePrinted(id);
  }
}
