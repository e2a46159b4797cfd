import { isRecord } from '../json';
import { minuteOfDay, timeRangeSegments } from './schedules';
import { instantAtWallTime, MINUTE_MS, startOfDay, wallTimeAt, type Instant, type WallTime } from './time-zone';

/** Local times "HH:MM". A range whose end is not after its start runs past midnight. */
export interface OpeningRange {
  start: string;
  end: string;
}

/** The ranges of each weekday, from "1" for Monday to "7" for Sunday; a day without ranges has no key. */
export interface OpeningHours {
  days: { [weekday: string]: readonly OpeningRange[] | undefined };
}

export type OpeningHoursRule =
  | 'invalid-shape'
  | 'invalid-day'
  | 'invalid-range-shape'
  | 'too-many-ranges'
  | 'invalid-time-format'
  | 'empty-range'
  | 'overlapping-ranges';

export type OpeningHoursValidation =
  | { ok: true; value: OpeningHours }
  | { ok: false; rule: OpeningHoursRule; day?: number };

export type OpeningStatus =
  /** Without `closesAt` the place stays open for the next week at least. */
  | { open: true; closesAt: Date | null }
  /** Without `opensAt` it never opens. */
  | { open: false; opensAt: { day: number; time: string } | null };

export const MAX_RANGES_PER_DAY = 3;

/** The last minute that a range can name stands for midnight. */
export const END_OF_DAY = '23:59';
export const ALL_DAY_RANGE: OpeningRange = { start: '00:00', end: END_OF_DAY };

const WEEKDAY = /^[1-7]$/;
const TIME = /^(?:[01]\d|2[0-3]):[0-5]\d$/;

const DAY_MINUTES = 24 * 60;
const WEEK_MINUTES = 7 * DAY_MINUTES;

export function validateOpeningHours(input: unknown): OpeningHoursValidation {
  if (!isRecord(input) || !isRecord(input.days)) return { ok: false, rule: 'invalid-shape' };
  const days: OpeningHours['days'] = {};
  for (const [key, ranges] of Object.entries(input.days)) {
    const day = Number(key) || undefined;
    if (!WEEKDAY.test(key)) return { ok: false, rule: 'invalid-day', day };
    if (ranges === undefined) continue;
    const rule = brokenRule(ranges);
    if (rule) return { ok: false, rule, day };
    const valid = ranges as OpeningRange[];
    if (valid.length > 0) days[key] = valid.map(copyRange);
  }
  return { ok: true, value: { days } };
}

function brokenRule(ranges: unknown): OpeningHoursRule | null {
  if (!Array.isArray(ranges)) return 'invalid-range-shape';
  if (ranges.length > MAX_RANGES_PER_DAY) return 'too-many-ranges';
  for (const range of ranges as unknown[]) {
    if (!isRecord(range)) return 'invalid-range-shape';
    const { start, end } = range;
    if (typeof start !== 'string' || typeof end !== 'string') return 'invalid-range-shape';
    if (!TIME.test(start) || !TIME.test(end)) return 'invalid-time-format';
    if (start === end) return 'empty-range';
  }
  return haveOverlap(ranges) ? 'overlapping-ranges' : null;
}

/** The hours after midnight count on the day they began on, as all its other ranges do. */
function haveOverlap(ranges: readonly OpeningRange[]): boolean {
  const segments = ranges.flatMap(timeRangeSegments);
  return segments.some(([from, to], place) =>
    segments.slice(place + 1).some(([otherFrom, otherTo]) => from < otherTo && otherFrom < to),
  );
}

const copyRange = ({ start, end }: OpeningRange): OpeningRange => ({ start, end });

export const openingHoursFromDays = (
  days: readonly { day: number; ranges: readonly OpeningRange[] }[],
): OpeningHours => ({
  days: Object.fromEntries(
    days.filter(({ ranges }) => ranges.length > 0).map(({ day, ranges }) => [String(day), ranges.map(copyRange)]),
  ),
});

export const openingStartMinutes = (hours: OpeningHours, weekday: number) =>
  rangesOn(hours, weekday)
    .map(({ start }) => minuteOfDay(start))
    .sort((a, b) => a - b);

export const isAllDayRange = ({ start, end }: OpeningRange) => start === ALL_DAY_RANGE.start && end === END_OF_DAY;

export const isAllDayRanges = (ranges: readonly OpeningRange[]) => ranges.length === 1 && isAllDayRange(ranges[0]!);

export const formatRanges = (ranges: readonly OpeningRange[]) =>
  ranges.map(({ start, end }) => `${start}–${end}`).join(' · ');

export function openStatus(hours: OpeningHours, at: Instant, timeZone: string): OpeningStatus {
  const wall = wallTimeAt(at, timeZone);
  const midnight = startOfDay(wall);
  const today = weekdayOf(wall);
  const now = Math.floor((wall - midnight) / MINUTE_MS);

  let closing = now;
  for (let next = coveredUntil(hours, today, now); next !== null; next = coveredUntil(hours, today, next)) {
    closing = next;
    if (closing >= now + WEEK_MINUTES) return { open: true, closesAt: null };
  }
  if (closing > now) {
    return { open: true, closesAt: new Date(instantAtWallTime(midnight + closing * MINUTE_MS, timeZone)) };
  }

  // Today comes round again after a week, with the hours that have already passed today.
  for (let days = 0; days <= 7; days++) {
    const time = rangesOn(hours, today + days)
      .map(({ start }) => start)
      .sort()
      .find((start) => days > 0 || minuteOfDay(start) > now);
    if (time !== undefined) return { open: false, opensAt: { day: cyclicWeekday(today + days), time } };
  }
  return { open: false, opensAt: null };
}

/** The latest end of the ranges that hold the minute, both counted from today's midnight; null when the place is closed. */
function coveredUntil(hours: OpeningHours, today: number, minute: number): number | null {
  const day = Math.floor(minute / DAY_MINUTES);
  let latest: number | null = null;
  for (const startDay of [day - 1, day]) {
    for (const range of rangesOn(hours, today + startDay)) {
      const start = startDay * DAY_MINUTES + minuteOfDay(range.start);
      const end = startDay * DAY_MINUTES + closingMinute(range);
      if (start <= minute && minute < end && (latest === null || end > latest)) latest = end;
    }
  }
  return latest;
}

/** Counted from the midnight before the opening, so one that runs past midnight closes after minute 1440. */
export function closingMinute({ start, end }: OpeningRange): number {
  if (end === END_OF_DAY) return DAY_MINUTES;
  const minute = minuteOfDay(end);
  return minute > minuteOfDay(start) ? minute : minute + DAY_MINUTES;
}

/** The weekday may lie outside 1 to 7: the weeks repeat. */
export const rangesOn = (hours: OpeningHours, weekday: number) => hours.days[cyclicWeekday(weekday)] ?? [];

const cyclicWeekday = (weekday: number) => ((((weekday - 1) % 7) + 7) % 7) + 1;

/** From 1 for Monday to 7 for Sunday. */
export const weekdayOf = (wall: WallTime) => new Date(wall).getUTCDay() || 7;
