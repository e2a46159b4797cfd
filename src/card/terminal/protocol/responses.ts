import { readAscii } from './ascii';

export type CardOutcome = 'approved' | 'declined' | 'unknown';

/** How a payment ended: the answer to the payment itself, and to the question about the last one. */
export interface EcrPaymentResponse {
  outcome: CardOutcome;
  resultCode: string;
  messageCode: string;
  terminalId: string;
  /** The full number never leaves this file. */
  maskedPan: string | null;
  txType: string | null;
  authCode: string | null;
  declineReason: string | null;
  cardType: string | null;
  acquirerId: string | null;
  /** The terminal's own number of the transaction. */
  stan: string | null;
  onlineId: string | null;
}

const OUTCOMES = new Map<string, CardOutcome>([
  ['00', 'approved'],
  ['01', 'declined'],
  ['05', 'declined'],
]);

/** Null for any other message. */
export function parsePaymentResponse(payload: Uint8Array): EcrPaymentResponse | null {
  const message = readAscii(payload);
  const messageCode = message.charAt(9);
  if (message.length < 12 || !['E', 'V'].includes(messageCode)) return null;

  /** A field that isn't there as a whole isn't there. */
  const field = (at: number, length: number) =>
    (message.length >= at + length && message.slice(at, at + length).trim()) || null;
  const number = (at: number, length: number) => {
    const digits = field(at, length);
    return digits !== null && /^\d*[1-9]\d*$/.test(digits) ? digits : null;
  };

  const resultCode = message.slice(10, 12);
  const outcome = OUTCOMES.get(resultCode) ?? 'unknown';
  const approved = outcome === 'approved';
  return {
    outcome,
    resultCode,
    messageCode,
    terminalId: message.slice(0, 8),
    maskedPan: approved ? maskPan(field(12, 19) ?? '') : null,
    txType: approved ? field(31, 3) : null,
    authCode: approved ? field(34, 6) : null,
    declineReason: outcome === 'declined' ? field(12, 24) : null,
    cardType: number(47, 1),
    acquirerId: number(48, 11),
    stan: number(59, 6),
    onlineId: number(65, 6),
  };
}

export function maskPan(pan: string): string | null {
  const digits = pan.replace(/\D/g, '').replace(/^0+/, '');
  return digits.length < 4 ? null : `****${digits.slice(-4)}`;
}

export interface EcrStatusResponse {
  terminalId: string;
  /** As the terminal writes it. */
  dateTime: string | null;
  statusCode: string;
  swRelease: string | null;
}

export function parseStatusResponse(payload: Uint8Array): EcrStatusResponse | null {
  const message = readAscii(payload);
  if (message.length < 31 || message.charAt(9) !== 's') return null;
  return {
    terminalId: message.slice(0, 8),
    dateTime: message.slice(20, 30).trim() || null,
    statusCode: message.charAt(30),
    swRelease: message.slice(31).trim() || null,
  };
}
