import { isRecord } from '../../json';
import type { OriginalReceipt, ReceiptJobDocument } from './payload';

// Payloads come from other tills, older builds and the ledger, which empties them once the cloud has the receipt. So
// each of these takes the text as it is stored and answers null for whatever it doesn't find.

export const paymentTerminalIdOf = (payload: string): string | null => filled(receiptJob(payload)?.paymentTerminalId);

export const urgentRequestedAtOf = (payload: string): string | null => instant(receiptJob(payload)?.urgentRequestedAt);

/** The code that the voided receipt carried. A receipt's own code stands in its document. */
export const voidLotteryCodeOf = (payload: string): string | null => filled(voidJob(payload)?.lotteryCode);

export function originalReceiptOf(payload: string): OriginalReceipt | null {
  const original = voidJob(payload)?.originalReceipt;
  if (!isRecord(original)) return null;
  const { fiscalNumber, zRepNumber, fiscalDate, printerSerial } = original;
  const numbers = { fiscalNumber, zRepNumber, fiscalDate, printerSerial };
  return Object.values(numbers).every((value) => typeof value === 'string') ? (numbers as OriginalReceipt) : null;
}

export function receiptDocumentOf(payload: string): ReceiptJobDocument | null {
  const document = parse(payload)?.document;
  if (!isRecord(document)) return null;
  const { amountCents, method, lines } = document;
  const printable = typeof amountCents === 'number' && typeof method === 'string' && Array.isArray(lines);
  return printable ? (document as unknown as ReceiptJobDocument) : null;
}

/** The same receipt to print without its lottery code; null when it carries none. */
export function withoutLotteryCode(payload: string): string | null {
  const job = parse(payload);
  if (job?.action !== 'print_receipt' || !isRecord(job.document) || !('lotteryCode' in job.document)) return null;
  const { lotteryCode: _lotteryCode, ...document } = job.document;
  return JSON.stringify({ ...job, document });
}

function parse(payload: string): Record<string, unknown> | null {
  try {
    const job: unknown = JSON.parse(payload);
    return isRecord(job) ? job : null;
  } catch {
    return null;
  }
}

function receiptJob(payload: string) {
  const job = parse(payload);
  return job?.action === 'void_receipt' ? null : job;
}

function voidJob(payload: string) {
  const job = parse(payload);
  return job?.action === 'void_receipt' ? job : null;
}

export const filled = (value: unknown) => (typeof value === 'string' && value !== '' ? value : null);

export function instant(value: unknown): string | null {
  const text = filled(value);
  return text !== null && !Number.isNaN(Date.parse(text)) ? text : null;
}
