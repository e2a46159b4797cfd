/*
 * Reads what a till asks of a card terminal and writes the terminal's replies, both as text with
 * fixed positions. A request has to match one pattern from end to end, or it reads as null. The
 * payment replies all go through result, while their callers choose the code, the facts and the
 * number.
 */
import type { GuestAct, TerminalPayment } from './plan';

export type TerminalRequest =
  | { kind: 'payment'; amountCents: number; printText: string }
  | { kind: 'last_result' }
  | { kind: 'status' };

const PAYMENT = /^\d{8}0P\d{8}00000(\d{8})([ -~]{128})000000000$/;
const OTHERS: [RegExp, TerminalRequest][] = [
  [/^\d{8}0G\d{8}0000$/, { kind: 'last_result' }],
  [/^\d{8}0s$/, { kind: 'status' }],
];

/** Null for what no terminal takes. */
export function readRequest(message: string): TerminalRequest | null {
  const [, amount, printText = ''] = PAYMENT.exec(message) ?? [];
  // The amount is tested as text, so 00000000 is still a payment, of 0 cents; 00001250 is one of
  // 1250.
  if (amount) return { kind: 'payment', amountCents: Number(amount), printText: printText.trimEnd() };
  return OTHERS.find(([shape]) => shape.test(message))?.[1] ?? null;
}

const REASONS: Record<Exclude<GuestAct, 'approved'>, string> = {
  declined: 'CARTA RIFIUTATA',
  canceled: 'OPERAZIONE ANNULLATA',
};

const result = (tid: string, code: string, facts: string, stan: string) =>
  `${tid}0E${code}${facts.padEnd(35)}1${'88105000001'}${stan}${stan}`;

export const refusalMessage = (tid: string, reason: string) => result(tid, '01', reason, '000000');

/** How a payment ended, as the terminal tells it. */
export function resultMessage(tid: string, payment: TerminalPayment | undefined): string {
  if (!payment || payment.says === 'unclear_without_stan') return result(tid, '09', '', '000000');
  const { ends, says, stan } = payment;
  // Looked at before how the payment ended, so even an approved one can be told as unclear, here
  // with its number.
  if (says === 'unclear') return result(tid, '09', '', stan);
  if (ends !== 'approved') return result(tid, '01', REASONS[ends], stan);
  return result(tid, '00', `0005333171020004321ICC${authCodeOf(stan)}0000000`, stan);
}

/**
 * The letter takes the place of the first digit and the length stays six: 000012 gives A00012.
 */
const authCodeOf = (stan: string) => `A${stan.slice(1)}`;

/** "2" says that payments work. */
export function statusMessage(tid: string, now: number, status: string): string {
  // Read from the ISO text, so the time is UTC: 2024-03-05T14:07 is sent as 0503241407.
  const [, year, month, day, hour, minute] = /^\d\d(\d\d)-(\d\d)-(\d\d)T(\d\d):(\d\d)/.exec(
    new Date(now).toISOString(),
  )!;
  return `${tid}0s${' '.repeat(10)}${day}${month}${year}${hour}${minute}${status}7.12`;
}
