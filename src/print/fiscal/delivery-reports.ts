import type { LocalDb } from '../../store/local-db';
import type { CommandRecord } from '../../sync/outbox/commands/command-record';
import {
  recordPrintedReceiptCommand,
  recordReceiptPrintFailureCommand,
  recordReceiptSentToPrinterCommand,
  requestUrgentReceiptCommand,
} from '../../sync/outbox/commands/fiscal-commands';
import { enqueue } from '../../sync/outbox/queue/enqueue';
import { paymentLaneToWaitFor } from '../../sync/outbox/queue/lanes-to-wait-for';
import { isPaymentReturned } from '../../sync/send/questions/return-payment';
import { isUploadableKind, type PrintLedgerEntry } from '../ledger/ledger-entry';
import { ledgerMarkUploaded, ledgerMarkUploadRefused } from '../ledger/upload-marks';
import { jobLocationOf } from './job-location';

// What the cloud hears of the fiscal documents that this till prints. Each report is queued in the transaction of the ledger
// mark that it tells of, so that neither is ever there alone.

/** Why a document didn't print, or may not have. */
export const PRINT_FAILURE_REASON = {
  printerRefused: 'printer_refused',
  noAnswerAfterSend: 'no_answer_after_send',
  interrupted: 'interrupted',
  notFiscalHub: 'not_fiscal_hub',
  tooOld: 'too_old',
  noPrinter: 'no_printer',
  notPrintable: 'not_printable',
  documentUnreadable: 'document_unreadable',
  voidOriginalUnknown: 'void_original_unknown',
  terminalClaimLost: 'terminal_claim_lost',
} as const;

export interface PrintFailureReport {
  /** "refused": certainly not on paper. "uncertain": it may be. */
  failure: 'refused' | 'uncertain';
  reason: (typeof PRINT_FAILURE_REASON)[keyof typeof PRINT_FAILURE_REASON];
  detail: string | null;
  printerId: string | null;
}

/** A till that changed location may still have documents of the one before: the payload knows where each belongs. */
type Document = Pick<PrintLedgerEntry, 'kind' | 'subjectId'> & { payload?: string };

const MISSING_NUMBERS =
  'la stampante non ha restituito tutti e quattro i numeri fiscali: questo documento non si può registrare';

/** The document as commands name it; null for a job that is none. */
function onDocument({ kind, subjectId: paymentId, payload }: Document, tillLocationId: string, occurredAt: string) {
  if (!isUploadableKind(kind)) return null;
  const locationId = jobLocationOf(payload ?? '') ?? tillLocationId;
  return { paymentId, locationId, kind: kind === 'void' ? 'void' : 'sale', occurredAt } as const;
}

function enqueueReport(db: LocalDb, { paymentId }: { paymentId: string }, report: CommandRecord): void {
  // Its guest has the money back, and the cloud never heard of it.
  if (isPaymentReturned(db, paymentId)) return;
  enqueue(db, { ...report, waitsForLane: paymentLaneToWaitFor(db, paymentId) });
}

/** Answers whether a report was queued, as the next one does: sheets have none. */
export function enqueueSentToPrinterReport(
  db: LocalDb,
  job: Document,
  locationId: string,
  printerId: string,
  occurredAt: string,
): boolean {
  const document = onDocument(job, locationId, occurredAt);
  if (document) enqueueReport(db, document, recordReceiptSentToPrinterCommand({ ...document, printerId }));
  return document !== null;
}

export function enqueuePrintFailureReport(
  db: LocalDb,
  job: Document,
  locationId: string,
  report: PrintFailureReport,
  occurredAt: string,
): boolean {
  const document = onDocument(job, locationId, occurredAt);
  if (document) enqueueReport(db, document, recordReceiptPrintFailureCommand({ ...document, ...report }));
  return document !== null;
}

export type ReceiptUpload = 'not_fiscal' | 'already_uploaded' | 'numbers_missing' | 'enqueued';

/** Reports the numbers of a printed document. One without all four can't be recorded, and its job says so. */
export function enqueueReceiptUpload(db: LocalDb, job: PrintLedgerEntry, locationId: string): ReceiptUpload {
  const document = onDocument(job, locationId, job.completedAt ?? job.updatedAt);
  if (!document || !isUploadableKind(job.kind)) return 'not_fiscal';
  if (job.uploadedAt !== null) return 'already_uploaded';
  if (isPaymentReturned(db, job.subjectId)) {
    ledgerMarkUploaded(db, job.kind, job.subjectId);
    return 'already_uploaded';
  }
  const [fiscalNumber, fiscalDate, zRepNumber, printerSerial] = [
    job.fiscalNumber,
    job.fiscalDate,
    job.zRepNumber,
    job.printerSerial,
  ].map((number) => number?.trim());
  if (!fiscalNumber || !fiscalDate || !zRepNumber || !printerSerial) {
    ledgerMarkUploadRefused(db, job.kind, job.subjectId, MISSING_NUMBERS);
    return 'numbers_missing';
  }
  const numbers = { fiscalNumber, fiscalDate, zRepNumber, printerSerial };
  enqueueReport(db, document, recordPrintedReceiptCommand({ ...document, ...numbers }));
  return 'enqueued';
}

/** The guest waits for it: whoever prints this receipt is to print it first. */
export const enqueueUrgentReceiptRequest = (db: LocalDb, paymentId: string, locationId: string, occurredAt: string) =>
  enqueue(db, requestUrgentReceiptCommand({ paymentId, locationId, occurredAt }));
