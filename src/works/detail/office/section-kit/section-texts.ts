import { fullName, type Person } from '../../../../domain/customers/full-name';
import { longDayLabel } from '../../../../domain/works/labels/day-labels';
import { timeRangeLabel } from '../../../../domain/works/labels/time-labels';
import { dayOfInstant } from '../../../../domain/works/times/days-in-zone';

/** Empty for somebody without any name. */
export const personName = (person: Person & { denomination?: string | null }): string =>
  fullName(person) || (person.denomination?.trim() ?? '');

interface Planned {
  plannedStartAt: string | null;
  plannedEndAt: string | null;
}

/** The day of a work, "venerdì 7 marzo 2025", and below it from when to when. */
export function whenLines({ plannedStartAt, plannedEndAt }: Planned, timeZone: string) {
  const day = dayOfInstant(plannedStartAt, timeZone);
  if (day === null) return { day: 'Da pianificare', range: null };
  return {
    day: longDayLabel(day),
    range: timeRangeLabel(plannedStartAt, plannedEndAt, timeZone),
  };
}
