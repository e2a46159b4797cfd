import { joined } from '../../../domain/joined';
import { HOUR_MS } from '../../../domain/time/time-zone';
import { wallClockToInstant } from '../../../domain/time/wall-clock';
import { isOpenWork, type FieldWork } from '../../../domain/works/field-work';
import { dayHeading } from '../../../domain/works/labels/day-labels';
import { addressLine, workTitle } from '../../../domain/works/labels/work-labels';
import { addDays } from '../../../domain/works/times/calendar-days';
import { clockOfInstant, dayOfInstant } from '../../../domain/works/times/days-in-zone';

export interface WorkReminder {
  id: string;
  at: string;
  title: string;
  body: string;
  data: { locationId: string; workId?: string };
}

const BEFORE_START_MS = HOUR_MS;
const BEFORE_DEADLINE_MS = 24 * HOUR_MS;
const EVENING = '18:00';

interface ReminderPlan {
  works: readonly FieldWork[];
  now: Date;
  timeZone: string;
  locationId: string;
}

/** What a technician has to be reminded of: where to be in an hour, and what to close by tonight or by tomorrow. */
export function planReminders({ works, now, timeZone, locationId }: ReminderPlan): WorkReminder[] {
  const open = works
    .filter((work) => work.locationId === locationId && isOpenWork(work))
    .toSorted((a, b) => inOrder(a.plannedStartAt ?? '', b.plannedStartAt ?? ''));
  const reminders = [
    ...open.map((work) => startReminder(work, timeZone)),
    ...open.map((work) => deadlineReminder(work, timeZone)),
    ...eveningReminders(open, timeZone, locationId),
  ];
  return reminders
    .filter((reminder) => reminder !== null)
    .filter(({ at }) => Date.parse(at) > now.getTime())
    .sort((a, b) => inOrder(a.at, b.at) || inOrder(a.id, b.id));
}

const inOrder = (a: string, b: string) => Number(a > b) - Number(a < b);

const whoOf = (work: FieldWork) => work.address?.label?.trim() || workTitle(work);

const placeOf = (work: FieldWork) => joined(', ', whoOf(work), addressLine(work.address));

const dataOf = ({ id, locationId }: FieldWork) => ({ locationId, workId: id });

const before = (instant: string, ms: number) => new Date(Date.parse(instant) - ms).toISOString();

function startReminder(work: FieldWork, timeZone: string): WorkReminder | null {
  const start = work.plannedStartAt;
  const clock = clockOfInstant(start, timeZone);
  if (!start || !clock) return null;
  return {
    id: `start:${work.id}`,
    at: before(start, BEFORE_START_MS),
    title: `Alle ${clock}`,
    body: placeOf(work),
    data: dataOf(work),
  };
}

function deadlineReminder(work: FieldWork, timeZone: string): WorkReminder | null {
  const deadline = work.closeDeadlineAt;
  const day = dayOfInstant(deadline, timeZone);
  if (!deadline || day === null) return null;
  const at = before(deadline, BEFORE_DEADLINE_MS);
  return {
    id: `deadline:${work.id}`,
    at,
    title: `Chiudi entro ${dayAsSeenFrom(dayOfInstant(at, timeZone)!, day)} alle ${clockOfInstant(deadline, timeZone)}`,
    body: whoOf(work),
    data: dataOf(work),
  };
}

/** A day with a clock change is an hour longer or shorter than the time by which the deadline is announced. */
function dayAsSeenFrom(today: string, day: string): string {
  if (day === today) return 'oggi';
  return day === addDays(today, 1) ? 'domani' : dayHeading(day);
}

function eveningReminders(open: readonly FieldWork[], timeZone: string, locationId: string): (WorkReminder | null)[] {
  const days = new Map<string, FieldWork[]>();
  for (const work of open) {
    const day = dayOfInstant(work.plannedStartAt, timeZone);
    if (day !== null) days.set(day, [...(days.get(day) ?? []), work]);
  }
  return [...days].map(([day, works]) => {
    const at = wallClockToInstant(`${day}T${EVENING}`, timeZone);
    return at === null
      ? null
      : {
          id: `evening:${day}`,
          at,
          title: works.length === 1 ? 'Hai 1 intervento da chiudere' : `Hai ${works.length} interventi da chiudere`,
          body: [...new Set(works.map(whoOf))].join(', '),
          data: { locationId },
        };
  });
}
