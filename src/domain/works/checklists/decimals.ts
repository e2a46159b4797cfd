import { plainNumber, readTyped } from '../typed-number';

const DECIMAL = /^(-?)(\d{1,9})(?:\.(\d{1,3}))?$/;

/** As the cloud writes decimals; null for what is none. The digits stay as they are. */
export function parseDecimalInput(text: string): string | null {
  const decimal = text.trim().replace(',', '.');
  return DECIMAL.test(decimal) ? decimal : null;
}

/** The same as the office types a limit: a point before three digits groups thousands. */
export function parseTypedLimit(text: string): string | null {
  const typed = readTyped(text, (decimal) => !decimal.includes('.'));
  return typeof typed === 'string' ? parseDecimalInput(typed) : null;
}

/** Exact, where a floating-point number would only come close. */
function thousandthsOf(decimal: string): number {
  const [, minus, whole = '', decimals = ''] = DECIMAL.exec(decimal) ?? [];
  const thousandths = Number(whole + decimals.padEnd(3, '0'));
  return minus ? -thousandths : thousandths;
}

/** Both are decimals. */
export const compareDecimals = (a: string, b: string): number => Math.sign(thousandthsOf(a) - thousandthsOf(b));

/** A stored number as people read it; empty for whatever is none. */
export function answerNumberText(value: unknown): string {
  const decimal = typeof value === 'string' ? parseDecimalInput(value) : null;
  return decimal === null ? '' : plainNumber(decimal);
}
