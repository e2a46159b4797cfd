import { VAT_SLOTS } from '../custom/settings-rules';

/** What the printer is asked for. An answer begins with the first four characters of its command. */
export const ASK = {
  model: '1013',
  serialNumber: '1008',
  lastDocument: '1017',
  lastZ: '1104',
  clock: '1001',
  dailyTotals: '1004',
  grandTotal: '1105',
  dailyCounters: '1115',
  transmission: '15140',
  serviceDue: '1529',
  vatSlotCount: '1023',
};

// Every column of an answer has a meaning. Null: it can't be read there.

function numberAt(answer: string, from: number, length: number): number | null {
  const text = answer.slice(from, from + length);
  return text.length === length && /^\d+$/.test(text) ? Number(text) : null;
}

/** The model and the serial number. */
export const textIn = (answer: string): string | null => answer.slice(4).trim() || null;

export function lastDocumentIn(answer: string): { fiscalNumber: string; fiscalDate: string } | null {
  if (answer.length < 18) return null;
  return { fiscalNumber: answer.slice(14, 18), fiscalDate: `${answer.slice(4, 8)}20${answer.slice(8, 10)}` };
}

export const lastZIn = (answer: string): number | null => numberAt(answer, 4, 4);
export const grandTotalIn = (answer: string): number | null => numberAt(answer, 4, 10);

export function clockIn(answer: string): string | null {
  const [, day, month, year, hour, minute] = /^.{4}(\d\d)(\d\d)(\d\d)(\d\d)(\d\d)$/.exec(answer) ?? [];
  return minute === undefined ? null : `20${year}-${month}-${day}T${hour}:${minute}:00`;
}

export function dailyTotalsIn(answer: string): { receipts: number; receiptsCents: number; invoices: number } | null {
  const receipts = numberAt(answer, 4, 4);
  const receiptsCents = numberAt(answer, 8, 9);
  if (receipts === null || receiptsCents === null) return null;
  return { receipts, receiptsCents, invoices: numberAt(answer, 17, 4) ?? 0 };
}

/** Where the counts of each kind of document stand. */
const DOCUMENT_COUNTS = [4, 17, 30, 56, 69];

/** The day is open from its first document on. */
export function dayOpenIn(answer: string): boolean | null {
  const counts = DOCUMENT_COUNTS.map((from) => numberAt(answer, from, 4));
  return counts.includes(null) ? null : counts.some((count) => count !== 0);
}

/** The files of closures on their way to the tax agency. */
export function transmissionIn(answer: string): { failed: number; waiting: number } | null {
  const failed = numberAt(answer, 5, 4);
  const waiting = numberAt(answer, 9, 4);
  return failed === null || waiting === null ? null : { failed, waiting };
}

/** A printer may have no inspection date. */
export function serviceDueIn(answer: string): { date: string | null } | null {
  const [, day, month, year] = /^.{6}(\d\d)(\d\d)(\d\d)/.exec(answer) ?? [];
  if (year === undefined) return null;
  return { date: day === '00' || month === '00' ? null : `20${year}-${month}-${day}` };
}

export function vatSlotCountIn(answer: string): number | null {
  const count = numberAt(answer, 4, 2);
  return count ? Math.min(count, VAT_SLOTS) : null;
}
