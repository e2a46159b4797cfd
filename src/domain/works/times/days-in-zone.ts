import { DAY_MS, HOUR_MS, instantAtWallTime } from '../../time/time-zone';
import { instantToWallClock, readUtcText } from '../../time/wall-clock';

export type GivenInstant = Date | string | null | undefined;

/** The day on the location's calendar; null without an instant. */
export const dayOfInstant = (instant: GivenInstant, timeZone: string): string | null =>
  instantToWallClock(instant, timeZone).slice(0, 10) || null;

/** "20:30" on the location's clock, or an empty text without an instant. */
export const clockOfInstant = (instant: GivenInstant, timeZone: string): string =>
  instantToWallClock(instant, timeZone).slice(11);

/** What takes longer, and ends on another day, isn't a night's work but one of several days. */
export const LONGEST_NIGHT_MS = 12 * HOUR_MS;

/** Up to, not including, `to`. */
export interface InstantRange {
  from: string;
  to: string;
}

/** From the beginning of one day to that of another, both counted from `day`; null for a text that is no day. */
export function daysAround(day: string, first: number, end: number, timeZone: string): InstantRange | null {
  const midnight = readUtcText(`${day}T00:00:00.000Z`);
  if (midnight === null) return null;
  const beginningOf = (days: number) => new Date(instantAtWallTime(midnight + days * DAY_MS, timeZone)).toISOString();
  return { from: beginningOf(first), to: beginningOf(end) };
}
