import { instantAtWallTime, requireTimeZone, wallTimeAt, type WallTime } from './time-zone';

const WALL_CLOCK = /^(\d{4}-\d\d-\d\dT\d\d:\d\d)(?::(\d\d)(?:\.(\d+))?)?$/;

/** The instant at which the clocks of the zone show the text, or null for a text that no clock shows. */
export function wallClockToInstant(text: string, timeZone: string): string | null {
  requireTimeZone(timeZone);
  const [, minute, seconds = '00', fraction = ''] = WALL_CLOCK.exec(text.trim()) ?? [];
  if (!minute) return null;
  const wall = readUtcText(`${minute}:${seconds}.${fraction.slice(0, 3).padEnd(3, '0')}Z`);
  return wall === null ? null : new Date(instantAtWallTime(wall, timeZone)).toISOString();
}

/** "2026-03-07T20:30", or an empty text without an instant. */
export function instantToWallClock(instant: Date | number | string | null | undefined, timeZone: string): string {
  requireTimeZone(timeZone);
  const time = new Date(instant ?? NaN).getTime();
  return Number.isNaN(time) ? '' : new Date(wallTimeAt(time, timeZone)).toISOString().slice(0, 16);
}

/** Of two texts, which may write it in different ways. */
export const isSameInstant = (one: string, other: string): boolean => Date.parse(one) === Date.parse(other);

/** Engines differ on 30 February: some refuse it, others read 2 March. Only a text that comes back the same is a date. */
export function readUtcText(text: string): WallTime | null {
  const wall = Date.parse(text);
  return !Number.isNaN(wall) && new Date(wall).toISOString() === text ? wall : null;
}
