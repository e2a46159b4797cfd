import { isRecord, parseJsonRecord, type JsonObject } from '../../json';
import { filledText, instantText } from '../../json-shape';
import type { OriginalReceipt, ReceiptJobDocument } from './payload';

// Payloads come from other tills, older builds and the ledger, which empties them once the cloud has the receipt. So
// each of these takes the text as it is stored and answers null for whatever it doesn't find.

export const paymentTerminalIdOf = (payload: string): string | null =>
  filledText(receiptJob(payload).paymentTerminalId);

export const urgentRequestedAtOf = (payload: string): string | null =>
  instantText(receiptJob(payload).urgentRequestedAt);

/** The code that the voided receipt carried. A receipt's own code stands in its document. */
export const voidLotteryCodeOf = (payload: string): string | null => filledText(voidJob(payload).lotteryCode);

export function originalReceiptOf(payload: string): OriginalReceipt | null {
  const original = voidJob(payload).originalReceipt;
  if (!isRecord(original)) return null;
  const { fiscalNumber, zRepNumber, fiscalDate, printerSerial } = original;
  const numbers = { fiscalNumber, zRepNumber, fiscalDate, printerSerial };
  return Object.values(numbers).every((value) => typeof value === 'string') ? (numbers as OriginalReceipt) : null;
}

export function receiptDocumentOf(payload: string): ReceiptJobDocument | null {
  const document = parseJsonRecord(payload).document;
  if (!isRecord(document)) return null;
  const { amountCents, method, lines } = document;
  const printable =
    typeof amountCents === 'number' && typeof method === 'string' && Array.isArray(lines) && lines.every(isRecord);
  return printable ? (document as unknown as ReceiptJobDocument) : null;
}

/** The same receipt to print without its lottery code; null when it carries none. */
export function withoutLotteryCode(payload: string): string | null {
  const job = parseJsonRecord(payload);
  if (job.action !== 'print_receipt' || !isRecord(job.document) || !('lotteryCode' in job.document)) return null;
  const { lotteryCode: _lotteryCode, ...document } = job.document;
  return JSON.stringify({ ...job, document });
}

function receiptJob(payload: string): JsonObject {
  const job = parseJsonRecord(payload);
  return job.action === 'void_receipt' ? {} : job;
}

function voidJob(payload: string): JsonObject {
  const job = parseJsonRecord(payload);
  return job.action === 'void_receipt' ? job : {};
}
