import { elementOf } from '../answer';

// What the printer's own commands answer are texts in which every column has a meaning. Null: it can't be read there.

/** The number in the columns from `from` up to, not including, `to`. */
export function numberAt(data: string | null, from: number, to: number): number | null {
  const text = data?.slice(from, to) ?? '';
  return text.length === to - from && /^\d+$/.test(text) ? Number(text) : null;
}

export const textAt = (data: string, from: number, to?: number): string => data.slice(from, to).trim();

/** The answer to "1070" names the document that comes next. */
export function lastDocumentIn(data: string | null): number | null {
  const next = numberAt(data, 2, 6);
  const flag = data?.[6];
  return next === null || (flag !== '0' && flag !== '1') ? null : Math.max(0, next - 1);
}

export const grandTotalIn = (data: string | null): number | null => numberAt(data, 0, 14);
export const closuresIn = (data: string | null): number | null => numberAt(data, 14, 18);

/** A total or a count of the day, from an answer to "2050". */
export function dailyCounterIn(data: string): number | null {
  const digits = data.length < 24 ? undefined : /^\s*(\d+)/.exec(data.slice(15, 24))?.[1];
  if (digits === undefined) return null;
  return data[14] === '-' ? 0 - Number(digits) : Number(digits);
}

const CLOCK_PARTS = ['year', 'month', 'day', 'hour', 'minute'];

/** YYYY-MM-DDTHH:MM:00 from the answer to `getDate`. */
export function rtClockOf(answer: string): string | null {
  const parts = CLOCK_PARTS.map((name) => elementOf(answer, name) ?? '');
  if (!parts.every((part) => /^\d+$/.test(part))) return null;
  const [year, month, day, hour, minute] = parts.map((part) => part.padStart(2, '0'));
  return `${year!.length === 2 ? `20${year}` : year}-${month}-${day}T${hour}:${minute}:00`;
}

/** DDMMYYYY of such a clock. */
export const rtDateOf = (clock: string): string => clock.slice(8, 10) + clock.slice(5, 7) + clock.slice(0, 4);

/** DDMMYY, as the printer's own commands want it. */
export const shortDate = (fiscalDate: string): string => fiscalDate.slice(0, 4) + fiscalDate.slice(6);
