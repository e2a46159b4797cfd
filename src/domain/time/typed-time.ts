import { readUtcText } from './wall-clock';

// Dates and times as people type them, with whatever a number pad offers between the digits, or nothing.

/** Pairs of digits, the last part with all that is left: "2412" is 24 and 12, and so is "24/12". */
function partsOf(text: string, most: number): string[] {
  const parts = text.split(/\D+/).filter(Boolean);
  if (parts.length !== 1) return parts;
  const digits = parts[0]!.padStart(parts[0]!.length + (parts[0]!.length % 2), '0');
  const pairs = Array.from({ length: most - 1 }, (_, index) => digits.slice(2 * index, 2 * index + 2));
  return [...pairs, digits.slice(2 * (most - 1))].filter(Boolean);
}

const twoDigits = (part: string | number) => String(part).padStart(2, '0');

/**
 * "24", "24/12", "241226" or "24.12.2026" as "2026-12-24"; null for a text that is no day. What nobody has typed is as on the
 * day nearest to `near`.
 */
export function typedDay(text: string, near: string): string | null {
  const [date, month = near.slice(5, 7), year, ...rest] = partsOf(text, 3);
  if (!date || rest.length > 0 || date.length > 2 || month.length > 2) return null;
  if (year !== undefined && year.length !== 2 && year.length !== 4) return null;
  const midnight = (day: string) => readUtcText(`${day}T00:00:00.000Z`);
  const nearYear = Number(near.slice(0, 4));
  const years = year ? [year.padStart(4, '20')] : [nearYear, nearYear - 1, nearYear + 1];
  const distance = (day: string) => Math.abs(midnight(day)! - midnight(near)!);
  const [nearest] = years
    .map((one) => `${one}-${twoDigits(month)}-${twoDigits(date)}`)
    .filter((day) => midnight(day) !== null)
    .toSorted((one, other) => distance(one) - distance(other));
  return nearest ?? null;
}

/** "9", "930", "9:30" or "09.30" as the minute of the day; null for a text that is no time. */
export function typedMinutes(text: string): number | null {
  const [hours, minutes = '00', ...rest] = partsOf(text, 2);
  if (!hours || rest.length > 0 || hours.length > 2 || minutes.length !== 2) return null;
  return Number(hours) < 24 && Number(minutes) < 60 ? Number(hours) * 60 + Number(minutes) : null;
}
