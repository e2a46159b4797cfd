import { joined } from '../../joined';
import { addDays, monthOf } from '../times/calendar-days';
import { clockOfInstant, dayOfInstant, LONGEST_NIGHT_MS, type GivenInstant } from '../times/days-in-zone';
import { dayOfMonth, shortDayLabel, shortMonth, shortWeekday } from './day-labels';

const UNPLANNED = 'Da pianificare';

/** When a work starts, as seen from now: "Oggi · 08:15", "Ven 7 · 08:15", "Lun 5 gen 2026 · 08:00". */
export function whenLabel(start: GivenInstant, now: GivenInstant, timeZone: string): string {
  const [day, today] = [dayOfInstant(start, timeZone), dayOfInstant(now, timeZone)];
  if (day === null || today === null) return UNPLANNED;
  return `${dayAsSeenFrom(today, day)} · ${clockOfInstant(start, timeZone)}`;
}

function dayAsSeenFrom(today: string, day: string): string {
  if (day === today) return 'Oggi';
  if (day === addDays(today, 1)) return 'Domani';
  const year = day.slice(0, 4);
  const month = monthOf(day) === monthOf(today) ? [] : [shortMonth(day)];
  return [shortWeekday(day), dayOfMonth(day), ...month, ...(year === today.slice(0, 4) ? [] : [year])].join(' ');
}

/** "01:00" after a night; "8 mar 12:00" at the end of several days, which would else seem to come before the start. */
export function endLabel(start: GivenInstant, end: GivenInstant, timeZone: string): string {
  const isNight = Number(new Date(end ?? '')) - Number(new Date(start ?? '')) <= LONGEST_NIGHT_MS;
  return joined(' ', isNight ? null : otherDayLabel(end, timeZone, start), clockOfInstant(end, timeZone));
}

/** "22:00 – 01:00", "14:00 – 8 mar 12:00" */
export function timeRangeLabel(start: GivenInstant, end: GivenInstant, timeZone: string): string {
  const from = clockOfInstant(start, timeZone);
  const to = endLabel(start, end, timeZone);
  if (!from) return UNPLANNED;
  return to ? `${from} – ${to}` : from;
}

export interface Period {
  startAt: string;
  endAt: GivenInstant;
}

/** "3 mar"; null on the day that goes without saying, as today does. */
function otherDayLabel(instant: GivenInstant, timeZone: string, known: GivenInstant): string | null {
  const day = dayOfInstant(instant, timeZone);
  return day === null || day === dayOfInstant(known, timeZone) ? null : shortDayLabel(day);
}

/** "08:00–09:00", "3 mar 08:00–09:00" */
export const periodLabel = ({ startAt, endAt }: Period, timeZone: string, now: GivenInstant): string =>
  joined(
    ' ',
    otherDayLabel(startAt, timeZone, now),
    `${clockOfInstant(startAt, timeZone)}–${endLabel(startAt, endAt, timeZone)}`,
  );

/** "08:00 – 09:00, 14:00 – 15:00"; with each day that isn't today: "3 mar 08:00 – 09:00, 14:00 – 15:00, 4 mar 08:00 – 09:00" */
export const periodsLabel = (periods: readonly Period[], timeZone: string, now: GivenInstant): string =>
  periods
    .toSorted((one, other) => Date.parse(one.startAt) - Date.parse(other.startAt))
    .map(({ startAt, endAt }, index, inOrder) => {
      const day = otherDayLabel(startAt, timeZone, inOrder[index - 1]?.startAt ?? now);
      return joined(' ', day, timeRangeLabel(startAt, endAt, timeZone));
    })
    .join(', ');

/** "Oggi 08:00 – 09:00", "Ieri 08:00 – 09:00", "3 mar 08:00 – 09:00" */
export function dayAndTimesLabel({ startAt, endAt }: Period, timeZone: string, now: GivenInstant): string {
  const [day, today] = [dayOfInstant(startAt, timeZone)!, dayOfInstant(now, timeZone)!];
  const named = day === today ? 'Oggi' : day === addDays(today, -1) ? 'Ieri' : shortDayLabel(day);
  return `${named} ${timeRangeLabel(startAt, endAt, timeZone)}`;
}

/** "1 h 30 min" */
export function hoursLabel(seconds: number | null | undefined): string {
  if (!seconds || seconds < 0) return '—';
  const total = Math.round(seconds / 60);
  const [hours, minutes] = [Math.floor(total / 60), total % 60];
  const parts = [hours > 0 && `${hours} h`, (minutes > 0 || hours === 0) && `${minutes} min`];
  return parts.filter(Boolean).join(' ');
}
