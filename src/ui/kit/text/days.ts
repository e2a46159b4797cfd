import { dayText, wallTimeAt, type Instant } from '../../../domain/time/time-zone';
import { shortDayLabel, shortMonth } from '../../../domain/works/labels/day-labels';

const LEADING_DATE = /^(\d{4})-(\d{2})-(\d{2})/;

/** "7 mar" of a text that starts with 2026-03-07; any other text comes back as it is. */
export function dayLabel(text: string): string {
  const [day] = LEADING_DATE.exec(text) ?? [];
  return day && shortMonth(day) ? shortDayLabel(day) : text;
}

/** "07/03" of a text that starts with 2026-03-07; any other text comes back as it is. */
export function dayAndMonth(text: string): string {
  const [, , month, day] = LEADING_DATE.exec(text) ?? [];
  return month ? `${day}/${month}` : text;
}

/** The date on the wall calendar of a place, as 2026-03-07. */
export function dayInZone(instant: Instant, timeZone: string): string {
  return dayText(wallTimeAt(instant, timeZone));
}

/** By when an order must be invoiced; urgent once the 10th of that month has passed. */
export function deadlineBadge(deadline: string, today: string): { text: string; urgent: boolean } {
  return { text: `entro il ${dayAndMonth(deadline)}`, urgent: today > `${deadline.slice(0, 8)}10` };
}
