import { guestOf } from '../../card/alerts/charged-guest';
import { formatPrintedNumber } from '../../domain/payments/printed-fiscal-number';
import { paymentTerminalIdOf } from '../../domain/payments/receipt-job/read-payload';
import type { Trouble } from '../../domain/troubles/trouble';
import { readFiscalPrinters } from '../../store/catalogue/readers/printers';
import { readTerminals } from '../../store/catalogue/readers/tills';
import type { LocalDb } from '../../store/local-db';
import { houseNow } from '../../store/server-clock';
import { readLocalPayment } from '../../store/payments/local-payment';
import { isJobTooOld } from '../fiscal/job-age';
import { isUploadableKind, type PrintLedgerEntry } from '../ledger/ledger-entry';
import { ledgerEntry, ledgerFailed, ledgerNeedsCheck, ledgerQueued } from '../ledger/ledger-reads';
import { isForOperator } from '../ledger/ledger-reasons';
import { twiceIssued } from '../ledger/twice-issued';
import { dayHhmm } from '../texts/describe-job';
import { failedReasonText } from '../texts/failed-reason-text';
import { printerText } from '../texts/standstill-texts';
import { readSheet, readUnsettledJobs, type PrintingTill } from './unsettled-jobs';

/** The dishes and the receipts that may not be on paper, for whoever serves their guests elsewhere in the house. */
export function printTroubles(db: LocalDb, till: PrintingTill): Trouble[] {
  const jobs = readUnsettledJobs(db, till).flatMap(({ id, problem, waitsFor }) => {
    const entry = ledgerEntry(db, id);
    return entry ? { entry, problem, isWaiting: waitsFor !== null } : [];
  });
  const toDecide = ledgerFailed(db)
    .filter(({ error }) => isForOperator(error))
    .map((entry) => ({ entry, problem: failedReasonText(entry.error), isWaiting: false }));
  return [...jobs, ...toDecide].flatMap(({ entry, problem, isWaiting }) => {
    // While a receipt only waits for its printer, everybody hears of the printer.
    if (isUploadableKind(entry.kind)) return isWaiting ? [] : receiptTrouble(db, till.locationId, entry, problem);
    return sheetTrouble(entry, problem) ?? [];
  });
}

const NOW_HANDHELD = 'Toccava a questo dispositivo, che ora è un palmare e non stampa.';
const AS_TILL_AGAIN = 'Per farlo uscire usalo di nuovo come cassa, da «Cambia cassa o sede».';

/** What this device was to print while it was a till. Nobody else has it, and a handheld prints nothing. */
export const leftByTill = (db: LocalDb): PrintLedgerEntry[] => [
  ...ledgerQueued(db),
  ...ledgerFailed(db),
  ...ledgerNeedsCheck(db),
];

export const troublesLeftByTill = (db: LocalDb, locationId: string): Trouble[] =>
  leftByTill(db).flatMap((entry) => {
    if (!isUploadableKind(entry.kind)) return sheetTrouble(entry, NOW_HANDHELD) ?? [];
    const trouble = receiptTrouble(db, locationId, entry, 'non è uscito.');
    return { ...trouble, why: `${trouble.why} ${NOW_HANDHELD} ${AS_TILL_AGAIN}` };
  });

/** Only the printer that never answered can void what it may have issued, which somebody has to tell from its second one. */
export const twiceIssuedTroubles = (db: LocalDb, locationId: string): Trouble[] =>
  twiceIssued(db).map((entry) => {
    const trouble = receiptTrouble(db, locationId, entry, '');
    const why = `${trouble.why} ${whichToVoid(entry, ledgerEntry(db, entry.id))}`;
    return { ...trouble, kind: 'twiceIssued', why, concerns: null };
  });

function whichToVoid({ printerId, jobAt }: PrintLedgerEntry, issued: PrintLedgerEntry | null): string {
  const at = dayHhmm(jobAt);
  const { zRepNumber = null, fiscalNumber = null } = issued?.printerId === printerId ? issued : {};
  if (zRepNumber === null || fiscalNumber === null) {
    return `Intanto l’ha emesso un’altra: se è uscito anche lì (${at}), annulla quello.`;
  }
  const code = formatPrintedNumber({ zRepNumber, fiscalNumber });
  return `Poi è uscito lì come ${code}: se ce n’è anche uno di prima (${at}), annulla quello di prima.`;
}

function sheetTrouble({ id, payload, admittedAt, jobAt }: PrintLedgerEntry, why: string): Trouble | null {
  // Guests of last night wait for nothing: only the till that has the sheet asks what is to become of it.
  const sheet = isJobTooOld(admittedAt ?? jobAt, houseNow()) ? null : readSheet(payload);
  if (!sheet) return null;
  const { orderId, place: guest, dishes: what } = sheet;
  return { kind: 'sheet', id, orderId, guest, amountCents: null, what: what || null, why, concerns: null };
}

function receiptTrouble(db: LocalDb, locationId: string, entry: PrintLedgerEntry, problem: string): Trouble {
  const { id, kind, subjectId, amountCents, payload, printerId, status } = entry;
  const takenBy = paymentTerminalIdOf(payload);
  const till = readTerminals(db, locationId).find((terminal) => terminal.id === takenBy);
  const printer = readFiscalPrinters(db, locationId).find((one) => one.id === printerId)?.name ?? null;
  const trouble: Trouble = {
    kind: 'receipt',
    id,
    orderId: null,
    // The order of a payment that was taken elsewhere is known only there.
    guest: till ? `Cassa «${till.name}»` : 'Un altro ordine',
    amountCents,
    what: kind === 'void' ? 'annullo' : 'scontrino',
    why: status === 'needs_check' ? `non si sa se è uscito. Guarda ${printerText(printer)}.` : problem,
    concerns: takenBy,
  };
  return withGuest(db, trouble, subjectId);
}

/** The till that took the money knows whose receipt it is. */
export function withGuest(db: LocalDb, trouble: Trouble, paymentId: string): Trouble {
  const orderId = readLocalPayment(db, paymentId)?.orderId ?? null;
  const guest = guestOf(db, orderId);
  return guest === null ? trouble : { ...trouble, orderId, guest };
}
