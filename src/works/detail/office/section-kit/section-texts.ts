import { longDayLabel } from '../../../../domain/works/labels/day-labels';
import { timeRangeLabel } from '../../../../domain/works/labels/time-labels';
import { dayOfInstant } from '../../../../domain/works/times/days-in-zone';

interface Person {
  firstName: string | null;
  lastName: string | null;
  denomination?: string | null;
}

/** Empty for somebody without any name. */
export function personName({ firstName, lastName, denomination }: Person): string {
  const ownName = [firstName, lastName].filter((name) => name?.trim()).join(' ');
  return ownName || (denomination?.trim() ?? '');
}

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
