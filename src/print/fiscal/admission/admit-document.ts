/*
 * Takes one fiscal document and answers with a job ready to print, with null, or with the request
 * to ask the cloud first. Reasons to leave the document queued are looked at before reasons to
 * refuse it, then come its age and the reports that may still arrive from elsewhere. Only after
 * that do receipts and voids part ways, each choosing its printers and building its content. A job
 * that passes is marked as admitted in the ledger, and that mark changes the next decision on the
 * same document: a lost till or its age no longer stops it. Refusals go through one function that
 * records the failure and yields null.
 */
import {
  originalReceiptOf,
  paymentTerminalIdOf,
  receiptDocumentOf,
  voidLotteryCodeOf,
} from '../../../domain/payments/receipt-job/read-payload';
import { log } from '../../../platform/log';
import { printedCentsOf } from '../../../printers/fiscal/documents/receipt-document';
import { voidRefOf, type VoidRef } from '../../../printers/fiscal/documents/void-ref';
import { readLocationHub } from '../../../store/catalogue/readers/tills';
import type { CatalogFiscalPrinter } from '../../../store/catalogue/records';
import { readLocalPayment } from '../../../store/payments/local-payment';
import { readReceiptsTakenOverAt, readTerminalClaimLost } from '../../../store/settings/session-choice';
import type { PrintLedgerEntry } from '../../ledger/ledger-entry';
import { ledgerMarkAdmitted } from '../../ledger/ledger-moves';
import { ledgerEntry, ledgerIsAwaitingAdmitted } from '../../ledger/ledger-reads';
import { LEDGER_REASON_NOT_FISCAL_HUB, LEDGER_REASON_TERMINAL_CLAIM_LOST } from '../../ledger/ledger-reasons';
import { LEDGER_COMPACTED_RECEIPT_WITHOUT_LOTTERY } from '../../ledger/upload-marks';
import type { HubEntry } from '../../stack/hub-entry';
import { noteLedger } from '../../stack/note-ledger';
import type { StackCore } from '../../stack/stack-core';
import { PRINT_FAILURE_REASON, type PrintFailureReport } from '../delivery-reports';
import type { FiscalJob } from '../fiscal-job';
import { isJobTooOld } from '../job-age';
import { isFromElsewhere } from '../job-location';
import { fiscalPrintersFor, printersForJob, usableFiscalPrinters } from '../printers/own-printers';
import { recordFiscalFailure } from '../record-failure';
import { isUnheardVoid } from '../unheard-void';
import type { LateReports } from './late-reports';

const { notFiscalHub, terminalClaimLost, noPrinter, documentUnreadable, voidOriginalUnknown } = PRINT_FAILURE_REASON;

const UNREADABLE = 'documento dello scontrino illeggibile';
const OTHER_AMOUNT = 'la somma delle righe dello scontrino non è l’importo pagato';
const UNKNOWN_ORIGINAL =
  'di quello scontrino non conosciamo numero, chiusura, data o matricola: non si può annullare da questa cassa';

/** Null when the document was refused, or has to wait where it is. */
export type Admission = FiscalJob | null | 'check_with_server';

/** Decides whether a document of the ledger may be printed by this till, and on which printers. */
export function createAdmission(core: StackCore, lateReports: Pick<LateReports, 'await' | 'isFromHubBefore'>) {
  const { db, locationId, now } = core;

  /** `serverCleared`: the cloud still wants it, however old it is. */
  function admitFiscalJob(entry: HubEntry, { serverCleared = isUnheardVoid(db, entry) } = {}): Admission {
    const { id, jobAt, kind } = entry;
    // Leaves the ledger alone, so the row stays queued and can still be printed when the till is
    // back at that location.
    if (isFromElsewhere(entry, locationId)) {
      log.info('stampa fiscale: documento di un’altra sede, lasciato in coda', id);
      return null;
    }
    const drivesNone = fiscalPrintersFor(core, kind).length === 0;
    // Only the hub's record says who drives the printers that the tills share.
    if (drivesNone && !readLocationHub(db, locationId)) {
      log.info('stampa fiscale: hub fiscale della sede non ancora scaricato, documento lasciato in coda', id);
      return null;
    }
    // The hub is known by now, so having no printers is a real answer and not a gap in what was
    // downloaded. The document can be refused for good.
    if (drivesNone) {
      return refuse(entry, LEDGER_REASON_NOT_FISCAL_HUB, notFiscalHub);
    }
    // Once admitted, a document waits for its printer for as long as that takes.
    const alreadyAdmitted = ledgerIsAwaitingAdmitted(db, id);
    if (!alreadyAdmitted && readTerminalClaimLost(db)) {
      return refuse(entry, LEDGER_REASON_TERMINAL_CLAIM_LOST, terminalClaimLost);
    }
    // Two different doubts. An admitted document may have waited long, so only a take-over after
    // its admission counts. For a new one it is the age, or a payment from before the hub moved
    // here.
    const mayBeOut = alreadyAdmitted
      ? isFromBeforeTakeOver(id)
      : isJobTooOld(jobAt, now()) || lateReports.isFromHubBefore(entry);
    // `serverCleared` skips this question and the wait below, so a second pass after the cloud's
    // answer can't end in the same question again.
    if (!serverCleared && mayBeOut) return 'check_with_server';
    // Anything but 'none' holds the document back: 'over' sends it to the cloud, and the rest
    // leaves it queued for now.
    const report = serverCleared || alreadyAdmitted ? 'none' : lateReports.await(entry);
    if (report !== 'none') return report === 'over' ? 'check_with_server' : null;
    return kind === 'void' ? admitVoid(entry) : admitReceipt(entry);
  }

  /** Another device had this one's place since, and may have printed it. */
  const isFromBeforeTakeOver = (id: string) =>
    (ledgerEntry(db, id)?.admittedAt ?? '') < (readReceiptsTakenOverAt(db) ?? '');

  // Printers are checked before the content, so an unreadable receipt on a till whose printers are
  // off is refused for the printers.
  function admitReceipt(entry: HubEntry): FiscalJob | null {
    const { id, subjectId, payload } = entry;
    // The payment counts as this till's own when its store has it, whatever till the payload
    // names.
    const printers = printersForJob(core, {
      kind: 'receipt',
      paymentTerminalId: paymentTerminalIdOf(payload),
      ownPayment: readLocalPayment(db, subjectId) !== null,
    });
    // The till does drive printers, or it wouldn't have come this far, but none of them is meant
    // for this payment.
    if (printers.length === 0) return refuse(entry, LEDGER_REASON_NOT_FISCAL_HUB, notFiscalHub);
    if (!hasUsable(entry, printers)) return null;
    const document = receiptDocumentOf(payload);
    if (!document) return refuse(entry, UNREADABLE, documentUnreadable);
    // Must match to the cent. Lines of 1700 and a discount of -200 pass with an amount of 1500 and
    // are refused with 1700.
    if (printedCentsOf(document) !== document.amountCents) {
      // Shares its report reason with an unreadable document, so the detail is what tells the two
      // apart.
      return refuse(entry, OTHER_AMOUNT, documentUnreadable, OTHER_AMOUNT);
    }
    const urgentAt = ledgerEntry(db, id)?.urgentAt ?? null;
    return admitted({ id, subjectId, kind: 'receipt', document, urgentAt, printerIds: idsOf(printers) });
  }

  // A void needs the numbers of its original and the printer that issued it, so the reference is
  // settled before any printer is chosen.
  function admitVoid(entry: HubEntry): FiscalJob | null {
    const { id, subjectId, payload } = entry;
    const sale = ledgerEntry(db, subjectId);
    // The till's own row comes first. The copy in the payload serves when the sale isn't in this
    // ledger, or when its row gives no usable reference.
    const ref = refOf(sale) ?? refOf(originalReceiptOf(payload));
    if (!ref) return refuse(entry, UNKNOWN_ORIGINAL, voidOriginalUnknown);
    const { printerSerialNumber: printerSerial } = ref;
    const printers = printersForJob(core, { kind: 'void', printerSerial, salePrinterId: sale?.printerId ?? null });
    if (printers.length === 0) {
      const reason = `questo annullo va sulla RT con matricola ${printerSerial}, che questa cassa non guida`;
      return refuse(entry, reason, notFiscalHub, reason);
    }
    if (!hasUsable(entry, printers)) return null;
    // For a sale that this ledger doesn't know, the code in the payload is taken as it is.
    const lotteryCode = carriedNoLottery(sale) ? null : voidLotteryCodeOf(payload);
    const original = lotteryCode === null ? ref : { ...ref, lotteryCode };
    return admitted({ id, subjectId, kind: 'void', ref: original, urgentAt: null, printerIds: idsOf(printers) });
  }

  // Not a plain question: when it answers false, the refusal is already recorded, and the caller
  // only has to return null.
  function hasUsable(entry: HubEntry, printers: readonly CatalogFiscalPrinter[]): boolean {
    const usable = usableFiscalPrinters(printers);
    if (!usable.ok) refuse(entry, usable.reason, noPrinter, usable.reason);
    return usable.ok;
  }

  function admitted(job: FiscalJob): FiscalJob {
    // Marked before the job is handed back, so that a document offered again is seen as waiting
    // for its printer and isn't judged by its age.
    noteLedger('markAdmitted', () => ledgerMarkAdmitted(db, job.id));
    return job;
  }

  // `error` ends up on the ledger row and `reason` in the report. Returning null lets callers
  // refuse and leave in one statement.
  function refuse(entry: HubEntry, error: string, reason: PrintFailureReport['reason'], detail?: string): null {
    recordFiscalFailure(core, entry, { failure: 'refused', error, reason, detail });
    return null;
  }

  return admitFiscalJob;
}

const idsOf = (printers: readonly CatalogFiscalPrinter[]) => printers.map(({ id }) => id);

const refOf = (numbers: Parameters<typeof voidRefOf>[0] | null): VoidRef | null => numbers && voidRefOf(numbers);

/** A receipt of this till whose code was left out: its void must not bring it back. */
function carriedNoLottery(sale: PrintLedgerEntry | null): boolean {
  if (sale?.kind !== 'receipt') return false;
  // Has to come before the parsing: in such a row this marker stands in place of the document.
  if (sale.payload === LEDGER_COMPACTED_RECEIPT_WITHOUT_LOTTERY) return true;
  const document = receiptDocumentOf(sale.payload);
  // An unreadable sale proves nothing about its code, so the answer is false and the void's
  // payload decides.
  return document !== null && !document.lotteryCode;
}
