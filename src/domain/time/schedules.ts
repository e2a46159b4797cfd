import { dayText, MINUTE_MS, startOfDay, wallTimeAt, type Instant } from './time-zone';

export interface TimeRange {
  start: string;
  end: string;
}

/** When a floor or a table is laid. A member that is left out sets no condition. */
export interface ScheduleEntry {
  /** From 0 for Sunday to 6 for Saturday. */
  daysOfWeek?: readonly number[] | null;
  /** Local times "HH:MM"; an end before the start crosses midnight. */
  timeRange?: TimeRange | null;
  /** Local days "YYYY-MM-DD", both included. */
  dateRange?: { from?: string | null; to?: string | null } | null;
}

/** Active when any entry is; null is always active. */
export type Schedule = readonly ScheduleEntry[] | null;

/** Minutes of the day, both included. */
export type TimeSegment = readonly [from: number, to: number];

export function timeRangeSegments({ start, end }: TimeRange): TimeSegment[] {
  const from = minuteOfDay(start);
  const to = minuteOfDay(end);
  return from <= to
    ? [[from, to]]
    : [
        [from, 24 * 60],
        [0, to],
      ];
}

export function minuteOfDay(time: string): number {
  const [hours, minutes = 0] = time.split(':').map(Number);
  return hours! * 60 + minutes;
}

export const isActiveAt = (schedule: Schedule, instant: Instant, timeZone: string) =>
  schedule === null || isActiveOn(schedule, localMoment(instant, timeZone));

/** What the clock and the calendar on the wall show, as schedules ask for it. */
export interface LocalMoment {
  weekday: number;
  minute: number;
  day: string;
}

export function localMoment(instant: Instant, timeZone: string): LocalMoment {
  const wall = wallTimeAt(instant, timeZone);
  return {
    weekday: new Date(wall).getUTCDay(),
    minute: Math.floor((wall - startOfDay(wall)) / MINUTE_MS),
    day: dayText(wall),
  };
}

export const isActiveOn = (schedule: Schedule, { weekday, minute, day }: LocalMoment) =>
  schedule === null ||
  schedule.some(
    ({ daysOfWeek, timeRange, dateRange }) =>
      (!daysOfWeek || daysOfWeek.includes(weekday)) &&
      (!timeRange || timeRangeSegments(timeRange).some(([from, to]) => from <= minute && minute <= to)) &&
      (!dateRange || ((!dateRange.from || dateRange.from <= day) && (!dateRange.to || day <= dateRange.to))),
  );

/** Whether some moment can satisfy both. */
export const overlaps = (a: Schedule, b: Schedule) =>
  a === null || b === null || a.some((entry) => b.some((other) => entriesOverlap(entry, other)));

const entriesOverlap = (a: ScheduleEntry, b: ScheduleEntry) =>
  (!a.daysOfWeek || !b.daysOfWeek || a.daysOfWeek.some((weekday) => b.daysOfWeek!.includes(weekday))) &&
  (!a.timeRange || !b.timeRange || timeRangesMeet(a.timeRange, b.timeRange)) &&
  (!a.dateRange || !b.dateRange || (startsBy(a.dateRange, b.dateRange) && startsBy(b.dateRange, a.dateRange)));

const timeRangesMeet = (a: TimeRange, b: TimeRange) =>
  timeRangeSegments(a).some(([from, to]) =>
    timeRangeSegments(b).some(([otherFrom, otherTo]) => from <= otherTo && otherFrom <= to),
  );

type DateRange = NonNullable<ScheduleEntry['dateRange']>;

const startsBy = ({ from }: DateRange, { to }: DateRange) => !from || !to || from <= to;
