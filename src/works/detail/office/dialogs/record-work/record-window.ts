/*
 * Fits the day and minute windows of the record dialog to the work log functions, which take dates
 * and clock texts. openingHours and applyRecordChip convert on the way in, let the work log do the
 * reckoning, and convert its answer back. hasPlannedSlot and hoursLabel stand apart and serve the
 * display.
 */
import type { RemoteWork } from '../../../../../api/operations/works/works';
import { minuteOfDay } from '../../../../../domain/time/schedules';
import {
  clockLabel,
  defaultHoursWindow,
  wallDiffMinutes,
  wallKey,
  wallOfInstant,
  type DayTimeWindow,
} from '../../../../../domain/works/times/day-time';
import {
  applyWorkLogChip,
  workLogDefaults,
  type PlannedSlot,
  type WorkLogChip,
  type WorkLogWindow,
} from '../../../../../domain/works/times/work-log';
import { plannedTimes, type PlannedTimes } from '../../sections/plan/work-patches';

/**
 * The inverse of windowOf below: minuteOfDay must be able to read what clockLabel writes, or a
 * chip would spoil the window.
 */
const logOf = ({ start, end }: DayTimeWindow): WorkLogWindow => ({
  date: start.day,
  start: clockLabel(start.minutes),
  endDate: end.day,
  end: clockLabel(end.minutes),
});

const windowOf = ({ date, start, endDate, end }: WorkLogWindow): DayTimeWindow => ({
  start: { day: date, minutes: minuteOfDay(start) },
  end: { day: endDate, minutes: minuteOfDay(end) },
});

/**
 * A missing end stays null; a present one becomes text such as "2026-03-05T09:00".
 */
const slotOf = ({ start, end }: PlannedTimes): PlannedSlot => ({
  start: start && wallKey(start),
  end: end && wallKey(end),
});

/** The planned hours, on whatever day they were, or else the last one. */
export function openingHours(
  work: Pick<RemoteWork, 'plannedStartAt' | 'plannedEndAt'>,
  now: Date,
  timeZone: string,
): DayTimeWindow {
  const { start, end } = slotOf(plannedTimes(work, timeZone));
  const wall = wallOfInstant(now, timeZone);
  // Without a wall time for now there is no log, and the default window steps in.
  const log =
    wall && workLogDefaults({ plannedStart: start, plannedEnd: end, nowLocal: wallKey(wall), employeeId: '' });
  return log ? windowOf(log) : defaultHoursWindow(now, timeZone);
}

/**
 * Two equal ends make no slot either.
 */
export const hasPlannedSlot = ({ start, end }: PlannedTimes): boolean =>
  start !== null && end !== null && wallDiffMinutes(start, end) > 0;

export const applyRecordChip = (chip: WorkLogChip, window: DayTimeWindow, planned: PlannedTimes): DayTimeWindow =>
  windowOf(applyWorkLogChip(chip, logOf(window), slotOf(planned)));

/** "1 h 30 m" */
export function hoursLabel(seconds: number): string {
  // Rounded to whole minutes before the split, so 3599 seconds are 60 minutes and read "1 h",
  // never "60 m". Negative seconds count as 0.
  const total = Math.max(0, Math.round(seconds / 60));
  const [hours, minutes] = [Math.floor(total / 60), total % 60];
  if (hours === 0) return `${minutes} m`;
  return minutes === 0 ? `${hours} h` : `${hours} h ${minutes} m`;
}
