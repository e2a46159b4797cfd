/*
 * Turns instants into Italian day and time texts as a clock in the given zone would show them. An
 * instant that has no day there gives an empty string.
 */
import { dayHeading } from '../../../domain/works/labels/day-labels';
import { addDays } from '../../../domain/works/times/calendar-days';
import { clockOfInstant, dayOfInstant, type GivenInstant } from '../../../domain/works/times/days-in-zone';

/** "lunedì 3 marzo, ore 18:00" */
export function deadlineText(instant: GivenInstant, timeZone: string): string {
  const day = dayOfInstant(instant, timeZone);
  return day === null ? '' : `${dayHeading(day)}, ore ${clockOfInstant(instant, timeZone)}`;
}

/** "Oggi 08:05", "Ieri 08:05" or "lunedì 3 marzo 08:05" */
export function relativeStartText(start: GivenInstant, now: GivenInstant, timeZone: string): string {
  const [day, today] = [dayOfInstant(start, timeZone), dayOfInstant(now, timeZone)];
  if (day === null || today === null) return '';
  // Calendar days are compared, not hours: 23:50 seen at 00:10 is 'Ieri', after only 20 minutes.
  const names = new Map([
    [today, 'Oggi'],
    [addDays(today, -1), 'Ieri'],
  ]);
  return `${names.get(day) ?? dayHeading(day)} ${clockOfInstant(start, timeZone)}`;
}
