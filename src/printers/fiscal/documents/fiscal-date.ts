import { houseDay } from '../../../domain/time/house-zone';

const YEAR_FIRST = /^(\d{4})-(\d{1,2})-(\d{1,2})/;
const DAY_FIRST = /(\d{1,2})\s*[/.-]\s*(\d{1,2})\s*[/.-]\s*(\d{2,4})/;
const DIGITS_ONLY = /^(\d{2})(\d{2})(\d{4}|\d{2})$/;

/** DDMMYYYY from the ways in which printers and servers write a date; nothing when it can't be one of this century. */
export function toFiscalDateDigits(text: string | null | undefined): string | undefined {
  if (text == null) return undefined;
  const yearFirst = YEAR_FIRST.exec(text);
  const parts = yearFirst
    ? [yearFirst[3], yearFirst[2], yearFirst[1]]
    : (DAY_FIRST.exec(text) ?? DIGITS_ONLY.exec(text.replace(/\D/g, '')))?.slice(1);
  if (!parts) return undefined;

  const [day, month, shortYear] = parts.map(Number) as [number, number, number];
  const year = parts[2]!.length === 2 ? 2000 + shortYear : shortYear;
  if (day < 1 || day > 31 || month < 1 || month > 12 || year < 2000 || year > 2099) return undefined;
  return `${String(day).padStart(2, '0')}${String(month).padStart(2, '0')}${year}`;
}

/** The same for a moment, on the calendar of the house. */
export const fiscalDateOf = (moment: Date): string => houseDay(moment).split('-').reverse().join('');
