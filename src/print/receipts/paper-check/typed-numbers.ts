import { parsePrintedNumber, type PrintedNumbers } from '../../../domain/payments/printed-fiscal-number';
import { instantToWallClock, readUtcText } from '../../../domain/time/wall-clock';
import type { FiscalNumbers } from '../../ledger/ledger-moves';

// Somebody reads the numbers of a document off its paper and types them in.

/** Four digits of the closure and four of the document. */
export const FISCAL_CODE_DIGITS = 8;
/** DDMMYYYY. */
export const FISCAL_DATE_DIGITS = 8;

export interface TypedNumbers {
  codeDigits: string;
  dateDigits: string;
  serial: string;
}

/** "0012-0034", with the hyphen as soon as the fourth digit is there. */
export const fiscalCodeText = (digits: string): string =>
  digits.length < 4 ? digits : `${digits.slice(0, 4)}-${digits.slice(4)}`;

export const digitsAfterKey = (digits: string, key: string, most: number): string =>
  key === 'backspace' ? digits.slice(0, -1) : (digits + key).slice(0, most);

/** The closure is most likely the one of the printer's last document. */
export function prefillCodeDigits(sample: PrintedNumbers | null): string {
  const zRepNumber = sample?.zRepNumber ?? '';
  return /^\d{1,4}$/.test(zRepNumber) ? zRepNumber.padStart(4, '0') : '';
}

/** Null without an instant. */
export function defaultFiscalDate(instant: string, timeZone: string): string | null {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)/.exec(instantToWallClock(instant, timeZone)) ?? [];
  return day ? `${day}${month}${year}` : null;
}

const partsOf = (dateDigits: string) => [dateDigits.slice(0, 2), dateDigits.slice(2, 4), dateDigits.slice(4, 8)];

export const fiscalDateDisplay = (digits: string): string => partsOf(digits).filter(Boolean).join('/');

export function isPlausibleFiscalDate(digits: string): boolean {
  const [day, month, year] = partsOf(digits);
  return /^\d{4}20\d\d$/.test(digits) && readUtcText(`${year}-${month}-${day}T00:00:00.000Z`) !== null;
}

export const normalizeSerial = (serial: string): string => serial.replace(/\s/g, '').toUpperCase();

/** Why the numbers can't be taken as they are; null when they can. */
export function answerBlocker({ codeDigits, dateDigits, serial }: TypedNumbers): string | null {
  if (!/^\d{8}$/.test(codeDigits)) return 'Scrivi le 8 cifre: 4 della chiusura e 4 dello scontrino';
  if (!isPlausibleFiscalDate(dateDigits)) return 'La data non è valida';
  return normalizeSerial(serial) === '' ? 'Scrivi la matricola della stampante' : null;
}

/** Written as the printer itself writes them, which its last document shows. Null for numbers that can't be taken. */
export function answerToFiscalNumbers(
  answer: TypedNumbers,
  sample: PrintedNumbers | null,
): Required<FiscalNumbers> | null {
  if (answerBlocker(answer) !== null) return null;
  const numbers = parsePrintedNumber(fiscalCodeText(answer.codeDigits), sample);
  return (
    numbers && {
      ...numbers,
      fiscalDate: answer.dateDigits,
      printerSerialNumber: normalizeSerial(answer.serial),
    }
  );
}
