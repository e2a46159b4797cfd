import { DAY_MS, HOUR_MS, MINUTE_MS, wallTimeAt, type WallTime } from '../../../domain/time/time-zone';
import { addDays, midnightOf } from '../../../domain/works/times/calendar-days';
import { dayOfInstant, type GivenInstant } from '../../../domain/works/times/days-in-zone';
import type { DayRange } from '../home/view-filter';

/** How high an hour is drawn. */
export const HOUR_PX = 56;
export const DEFAULT_START_HOUR = 8;
export const DEFAULT_END_HOUR = 19;
/** The least that a finger can hit. */
export const MIN_BLOCK_PX = 28;

export interface PlannedRecord {
  plannedStartAt: GivenInstant;
  plannedEndAt: GivenInstant;
}

interface PlannedSpan {
  startMs: number;
  endMs: number;
}

/** The hours that a day's column shows. */
interface GridOptions {
  startHour: number;
  endHour: number;
  hourPx?: number;
}

export interface BlockPosition {
  top: number;
  height: number;
}

const timeOf = (instant: GivenInstant): number => new Date(instant ?? NaN).getTime();

/** A work without an end, or with one before its start, is drawn as an hour. */
export function spanOf({ plannedStartAt, plannedEndAt }: PlannedRecord): PlannedSpan | null {
  const [startMs, endMs] = [timeOf(plannedStartAt), timeOf(plannedEndAt)];
  if (Number.isNaN(startMs)) return null;
  return { startMs, endMs: endMs > startMs ? endMs : startMs + HOUR_MS };
}

/**
 * The works of each shown day, the earliest first. One that goes on past midnight stands under both days, and one whose
 * year was mistyped goes on for centuries: only the shown days are gone through.
 */
export function groupByDay<Work extends PlannedRecord>(
  works: readonly Work[],
  timeZone: string,
  shown: DayRange,
): Map<string, Work[]> {
  const planned = works.flatMap((work) => {
    const span = spanOf(work);
    return span ? [{ work, ...span }] : [];
  });
  const byDay = new Map<string, Work[]>();
  for (const { work, startMs, endMs } of planned.sort((a, b) => a.startMs - b.startMs)) {
    const first = dayOfInstant(new Date(startMs), timeZone)!;
    const last = dayOfInstant(new Date(endMs - 1), timeZone)!;
    for (let day = first > shown.from ? first : shown.from; day <= last && day <= shown.to; day = addDays(day, 1)) {
      const others = byDay.get(day);
      if (others) others.push(work);
      else byDay.set(day, [work]);
    }
  }
  return byDay;
}

interface WallSpan {
  start: WallTime;
  end: WallTime;
}

/** By the clocks on the wall, as the lines of the grid. Where they are set back, a work may end before it begins. */
function wallSpanOf(work: PlannedRecord, timeZone: string): WallSpan | null {
  const span = spanOf(work);
  if (!span) return null;
  const start = wallTimeAt(span.startMs, timeZone);
  return { start, end: Math.max(wallTimeAt(span.endMs, timeZone), start + 1) };
}

/** Where a work stands in a day's column; null when nothing of it shows there. */
export function blockPosition(
  work: PlannedRecord,
  day: string,
  timeZone: string,
  { startHour, endHour, hourPx = HOUR_PX }: GridOptions = { startHour: DEFAULT_START_HOUR, endHour: DEFAULT_END_HOUR },
): BlockPosition | null {
  const span = wallSpanOf(work, timeZone);
  const midnight = midnightOf(day);
  if (!span || Number.isNaN(midnight)) return null;
  const gridStart = midnight + startHour * HOUR_MS;
  const from = Math.max(span.start, gridStart);
  const to = Math.min(span.end, midnight + Math.min(endHour, 24) * HOUR_MS);
  if (to <= from) return null;
  const pixels = (time: number) => (time / HOUR_MS) * hourPx;
  return { top: pixels(from - gridStart), height: Math.max(pixels(to - from), MIN_BLOCK_PX) };
}

export const gridHeight = (startHour: number, endHour: number, hourPx = HOUR_PX): number =>
  (endHour - startHour) * hourPx;

/** A short block is drawn as if it lasted so long. */
const MIN_BLOCK_MS = 28 * MINUTE_MS;

/** The hours that show every work of these days, and those of a usual day in any case. */
export function hourRange(
  works: readonly PlannedRecord[],
  days: readonly string[],
  timeZone: string,
): { startHour: number; endHour: number } {
  const spans = works.flatMap((work) => wallSpanOf(work, timeZone) ?? []);
  let [startHour, endHour] = [DEFAULT_START_HOUR, DEFAULT_END_HOUR];
  for (const midnight of days.map(midnightOf)) {
    for (const span of spans) {
      const start = Math.max(span.start - midnight, 0);
      const end = Math.min(span.end - midnight, DAY_MS);
      if (end <= start) continue;
      startHour = Math.min(startHour, Math.floor(start / HOUR_MS));
      endHour = Math.max(endHour, Math.ceil(Math.max(end, start + MIN_BLOCK_MS) / HOUR_MS));
    }
  }
  return { startHour, endHour: Math.min(endHour, 24) };
}
