import { toFiscalDateDigits } from '../documents/fiscal-date';
import type { FiscalResult } from '../documents/fiscal-result';
import { isAccepted } from '../epson/answer';

// What stands around the values differs from firmware to firmware, so each is looked for by its name.

const NO_LICENSE = '78';
const BUSY = ['75', '76'];
const STATUS_TEXTS: Record<string, string> = { [NO_LICENSE]: 'la RT non ha la licenza dello scontrino digitale' };

export const statusOf = (reply: string): string | undefined => /\bstatus\s*=\s*"([^"]+)"/i.exec(reply)?.[1];

export const isBusy = (reply: string): boolean => !isAccepted(reply) && BUSY.includes(statusOf(reply) ?? '');
export const lacksLicense = (reply: string): boolean => statusOf(reply) === NO_LICENSE;

/** Whether the printer said what became of a document, and said it to the end. */
export function isConclusive(reply: string): boolean {
  const root = /<([\w:.-]+)[^<>]*>/.exec(reply);
  if (!root || (!/\bsuccess\s*=\s*"(true|false)"/i.test(reply) && !statusOf(reply))) return false;
  return reply.trimEnd().endsWith(root[0].endsWith('/>') ? root[0] : `</${root[1]}>`);
}

/** An element's text as it stands there, blanks and entities included. */
export const rawTextOf = (reply: string, name: string): string | undefined =>
  new RegExp(`<${name}>([^<]*)</${name}>`, 'i').exec(reply)?.[1];

/** The text of the first of these elements that has any. */
export function textOf(reply: string, ...names: readonly string[]): string | undefined {
  for (const name of names) {
    const text = rawTextOf(reply, name)?.trim();
    if (text) return text;
  }
  return undefined;
}

export function numberOf(reply: string, name: string): number | undefined {
  const text = textOf(reply, name) ?? '';
  return /^\d+$/.test(text) ? Number(text) : undefined;
}

export const serialNumberOf = (reply: string): string | undefined =>
  textOf(reply, 'fiscalSerial', 'serialNumber', 'RTSerial');

export function refusalOf(reply: string): string {
  const status = statusOf(reply);
  if (!status) return 'Errore stampante sconosciuto';
  const text = STATUS_TEXTS[status];
  return `Errore stampante (status: ${status})${text ? `: ${text}` : ''}`;
}

export function readAnswer(reply: string): Omit<FiscalResult, 'at'> {
  if (!isAccepted(reply)) return { success: false, error: refusalOf(reply), status: statusOf(reply) };
  const closure = textOf(reply, 'nClose') ?? '';
  return {
    success: true,
    fiscalNumber: textOf(reply, 'fiscalDoc'),
    fiscalDate: toFiscalDateDigits(textOf(reply, 'dateTime')),
    zRepNumber: /^\d+$/.test(closure) ? closure : undefined,
    printerSerialNumber: serialNumberOf(reply),
  };
}

export interface DailyTotals {
  count: number;
  totalCents: number;
  /** Null when the printer doesn't say enough. */
  dayOpen: boolean | null;
}

/** Documents that open the day without being receipts. The names are the printer's own. */
const OTHER_DOCUMENTS = ['creditNoteNum', 'canceledReceipsNum', 'telematicCancelRecNum', 'telematicRefundRecNum'];

export function dailyTotalsOf(reply: string): DailyTotals | null {
  const count = numberOf(reply, 'receiptsNum');
  const totalCents = numberOf(reply, 'receiptsTot');
  if (!isAccepted(reply) || count === undefined || totalCents === undefined) return null;
  const others = OTHER_DOCUMENTS.map((name) => numberOf(reply, name));
  const isOpen = count > 0 || others.some((number) => number !== undefined && number > 0);
  return { count, totalCents, dayOpen: isOpen || (others.includes(undefined) ? null : false) };
}
