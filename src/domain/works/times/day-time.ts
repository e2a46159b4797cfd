import { minuteOfDay } from '../../time/schedules';
import { dayText, MINUTE_MS, startOfDay, type WallTime } from '../../time/time-zone';
import { instantToWallClock, wallClockToInstant } from '../../time/wall-clock';
import { shortDayLabel, shortWeekday } from '../labels/day-labels';
import { addDays, midnightOf } from './calendar-days';
import type { GivenInstant } from './days-in-zone';

/** A day and a minute of it, from 0 to 1439, as the clocks and the calendar of the location show them. */
export interface DayTime {
  day: string;
  minutes: number;
}

export interface DayTimeWindow {
  start: DayTime;
  end: DayTime;
}

/** By how much one tap moves a time. */
export const MINUTE_STEP = 15;

const DEFAULT_WINDOW_MINUTES = 60;
const DAY_MINUTES = 24 * 60;
const NO_TIME: DayTime = { day: '1970-01-01', minutes: 0 };

const toWall = ({ day, minutes }: DayTime): WallTime => midnightOf(day) + minutes * MINUTE_MS;

const ofWall = (wall: WallTime): DayTime => ({
  day: dayText(wall),
  minutes: Math.floor((wall - startOfDay(wall)) / MINUTE_MS),
});

export function wallOfInstant(instant: GivenInstant, timeZone: string): DayTime | null {
  const [day, clock] = instantToWallClock(instant, timeZone).split('T');
  return day && clock ? { day, minutes: minuteOfDay(clock) } : null;
}

export const wallToInstant = (time: DayTime, timeZone: string): string | null =>
  wallClockToInstant(wallKey(time), timeZone);

export const addMinutes = (time: DayTime, minutes: number): DayTime => ofWall(toWall(time) + minutes * MINUTE_MS);

export const stepDay = ({ day, minutes }: DayTime, days: number): DayTime => ({ day: addDays(day, days), minutes });

/** As the clocks show it: on the day of a clock change an hour more or less goes by. */
export const wallDiffMinutes = (from: DayTime, to: DayTime): number => (toWall(to) - toWall(from)) / MINUTE_MS;

/**
 * Of hours that were worked another day's start moves the end along by whole days; a step past midnight moves it by none,
 * nor does a later start within hours of several days. An end before the start was moved first, and stays.
 */
export function startHoursAt({ start, end }: DayTimeWindow, time: DayTime): DayTimeWindow {
  const isWithin = wallDiffMinutes(start, time) > 0 && wallDiffMinutes(time, end) > 0;
  const isMovedAlong = time.day !== start.day && wallDiffMinutes(start, end) >= 0 && !isWithin;
  const days = isMovedAlong ? Math.round(wallDiffMinutes(start, time) / DAY_MINUTES) : 0;
  return { start: time, end: stepDay(end, days) };
}

/** "2026-03-07T20:30" */
export const wallKey = ({ day, minutes }: DayTime): string => `${day}T${clockLabel(minutes)}`;

/** "20:30" */
export const clockLabel = (minutes: number): string =>
  [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':');

/** "sab 7 mar, 20:30" */
export const wallLabel = ({ day, minutes }: DayTime): string =>
  `${shortWeekday(day).toLowerCase()} ${shortDayLabel(day)}, ${clockLabel(minutes)}`;

/** For a work that is being planned: the next full hour. */
export function defaultWindow(now: GivenInstant, timeZone: string): DayTimeWindow {
  const time = wallOfInstant(now, timeZone) ?? NO_TIME;
  const start = addMinutes(time, 60 - (time.minutes % 60));
  return { start, end: addMinutes(start, DEFAULT_WINDOW_MINUTES) };
}

/** For hours that have been worked: the last one. */
export function defaultHoursWindow(now: GivenInstant, timeZone: string): DayTimeWindow {
  const time = wallOfInstant(now, timeZone) ?? NO_TIME;
  const end = addMinutes(time, -(time.minutes % MINUTE_STEP));
  return { start: addMinutes(end, -DEFAULT_WINDOW_MINUTES), end };
}
