import { addMinutes, defaultWindow, type DayTime, type DayTimeWindow } from '../../../../domain/works/times/day-time';
import { dayOfInstant, type GivenInstant } from '../../../../domain/works/times/days-in-zone';
import { DEFAULT_WORK_DURATION_MINUTES } from '../../../../domain/works/times/local-minutes';

/** Two hours on, as the clocks show it. */
export const proposedEndWall = (start: DayTime): DayTime => addMinutes(start, DEFAULT_WORK_DURATION_MINUTES);

const MORNING = 9 * 60;

/** For a work that is being planned: two hours from the next full one, or on the morning of another day. */
export function proposedWindow(now: GivenInstant, timeZone: string, day = dayOfInstant(now, timeZone)): DayTimeWindow {
  const isToday = day === null || day === dayOfInstant(now, timeZone);
  const start = isToday ? defaultWindow(now, timeZone).start : { day, minutes: MORNING };
  return { start, end: proposedEndWall(start) };
}
