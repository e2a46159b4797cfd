import type { NeedsCheckPrefill } from '../../links/hub/service/needs-check-prefill';
import {
  digitsAfterKey,
  FISCAL_CODE_DIGITS,
  FISCAL_DATE_DIGITS,
  prefillCodeDigits,
  type TypedNumbers,
} from '../../print/receipts/paper-check/typed-numbers';

/** What somebody reads off the paper, as far as it is typed. */
export interface NumberForm extends TypedNumbers {
  printerId: string | null;
  /** The closure's four digits, which the form itself has put in front. */
  prefilled: string;
  field: 'code' | 'date';
}

type KnownPrinter = NeedsCheckPrefill['printers'][number];

/** The number typed so far was another printer's. */
export function withPrinter(form: NumberForm, printer: KnownPrinter | undefined): NumberForm {
  const prefilled = prefillCodeDigits(printer?.sample ?? null);
  const { id: printerId = null, printerSerial: serial = '' } = printer ?? {};
  return { ...form, printerId, prefilled, codeDigits: prefilled, serial };
}

export const openForm = ({ printers, printerId, dateDigits }: NeedsCheckPrefill): NumberForm =>
  withPrinter(
    { printerId, prefilled: '', codeDigits: '', dateDigits, serial: '', field: 'code' },
    printers.find(({ id }) => id === printerId),
  );

export function afterKey(form: NumberForm, key: string): NumberForm {
  const { field, codeDigits, dateDigits, prefilled } = form;
  if (field === 'date') return { ...form, dateDigits: digitsAfterKey(dateDigits, key, FISCAL_DATE_DIGITS) };
  // Whoever types the number as it is printed types the closure, too, which stands there already.
  const repeatsClosure = prefilled !== '' && codeDigits === prefilled + prefilled && key !== 'backspace';
  const before = repeatsClosure ? prefilled : codeDigits;
  return { ...form, codeDigits: digitsAfterKey(before, key, FISCAL_CODE_DIGITS) };
}

/** The digits that nobody has typed, with the hyphen after them. */
export const prefilledLength = ({ prefilled, codeDigits }: NumberForm): number =>
  prefilled !== '' && codeDigits.startsWith(prefilled) ? prefilled.length + 1 : 0;
