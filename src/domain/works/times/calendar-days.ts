import { weekdayOf } from '../../time/opening-hours';
import { DAY_MS, dayText, type WallTime } from '../../time/time-zone';

// Days are texts, "2026-03-07", and compare as texts. No clock change moves what is counted on them.

const midnightOn = (year: number, month: number, date: number): WallTime =>
  new Date(0).setUTCFullYear(year, month - 1, date);

/** What lies outside the calendar rolls over: the 32nd of January is the first of February. */
export function midnightOf(day: string): WallTime {
  const [year, month, date] = partsOf(day);
  return midnightOn(year, month, date);
}

function partsOf(day: string): [year: number, month: number, date: number] {
  const [year = 0, month = 0, date = 0] = day.split('-').map(Number);
  return [year, month, date];
}

export const addDays = (day: string, days: number): string => dayText(midnightOf(day) + days * DAY_MS);

/** From 0 for Monday to 6 for Sunday. */
export const weekdayIndex = (day: string): number => weekdayOf(midnightOf(day)) - 1;

export const weekStart = (day: string): string => addDays(day, -weekdayIndex(day));

export function weekDays(day: string): string[] {
  const monday = weekStart(day);
  return Array.from({ length: 7 }, (_, index) => addDays(monday, index));
}

/** "2026-03" */
export const monthOf = (day: string): string => day.slice(0, 7);

export const firstOfMonth = (day: string): string => `${monthOf(day)}-01`;

export function lastOfMonth(day: string): string {
  const [year, month] = partsOf(day);
  return dayText(midnightOn(year, month + 1, 0));
}

/** The same day of another month, or the last of a month that is too short. */
export function addMonths(day: string, months: number): string {
  const [year, month, date] = partsOf(day);
  const first = dayText(midnightOn(year, month + months, 1));
  const last = Number(lastOfMonth(first).slice(-2));
  return addDays(first, Math.min(date, last) - 1);
}

/** The month as a calendar on the wall has it: weeks from Monday, with null where another month's days would stand. */
export function monthGrid(day: string): (string | null)[][] {
  const first = firstOfMonth(day);
  const before = weekdayIndex(first);
  const length = Number(lastOfMonth(day).slice(-2));
  return Array.from({ length: Math.ceil((before + length) / 7) }, (_, week) =>
    Array.from({ length: 7 }, (_cell, weekday) => {
      const index = week * 7 + weekday - before;
      return index >= 0 && index < length ? addDays(first, index) : null;
    }),
  );
}
