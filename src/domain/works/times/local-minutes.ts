import { MINUTE_MS, type WallTime } from '../../time/time-zone';
import { readUtcText } from '../../time/wall-clock';

export const DEFAULT_WORK_DURATION_MINUTES = 120;

/** Years before 100 are half-typed ones, and a year after 9999 doesn't fit the form. */
const FIRST_MINUTE = Date.parse('0100-01-01T00:00:00.000Z');
const LAST_MINUTE = Date.parse('9999-12-31T23:59:00.000Z');

const isWritable = (wall: WallTime) => wall >= FIRST_MINUTE && wall <= LAST_MINUTE;

function readLocal(local: string): WallTime | null {
  const wall = readUtcText(`${local}:00.000Z`);
  return wall !== null && isWritable(wall) ? wall : null;
}

/** Counts on the calendar from "2026-03-07T20:30", past any clock change; null for a text that is no such minute. */
export function addMinutesToLocal(local: string, minutes: number): string | null {
  const wall = readLocal(local);
  const moved = (wall ?? NaN) + minutes * MINUTE_MS;
  return isWritable(moved) ? new Date(moved).toISOString().slice(0, 16) : null;
}

export function minutesBetweenLocal(from: string, to: string): number | null {
  const [start, end] = [readLocal(from), readLocal(to)];
  return start === null || end === null ? null : (end - start) / MINUTE_MS;
}

export const proposeWorkEnd = (start: string, minutes = DEFAULT_WORK_DURATION_MINUTES) =>
  addMinutesToLocal(start, minutes);
