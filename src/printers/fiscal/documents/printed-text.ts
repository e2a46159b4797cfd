import { fractionsInDigits } from '../../fractions-in-digits';

/** 1250 cents as "12,50"; each make wants its own separator. */
export function formatCentsAsEuro(cents: number, separator: string): string {
  const whole = Math.trunc(cents);
  const digits = String(Math.abs(whole)).padStart(3, '0');
  return `${whole < 0 ? '-' : ''}${digits.slice(0, -2)}${separator}${digits.slice(-2)}`;
}

const LINE_WIDTH = 38;

export const fiscalDescription = (text: string): string => fractionsInDigits(text).slice(0, LINE_WIDTH);
