import { addMinutes, defaultWindow } from '../../../../domain/works/times/day-time';
import type { DayTime, DayTimeWindow } from '../../../../domain/works/times/day-time';
import type { GivenInstant } from '../../../../domain/works/times/days-in-zone';
import { DEFAULT_WORK_DURATION_MINUTES } from '../../../../domain/works/times/local-minutes';

/** Two hours on, as the clocks show it. */
export const proposedEndWall = (start: DayTime): DayTime => addMinutes(start, DEFAULT_WORK_DURATION_MINUTES);

/** For a work that is being planned: two hours from the next full one. */
export function proposedWindow(now: GivenInstant, timeZone: string): DayTimeWindow {
  const { start } = defaultWindow(now, timeZone);
  return { start, end: proposedEndWall(start) };
}
