import { HOUR_MS, MINUTE_MS } from '../../../domain/time/time-zone';
import { periodLabel } from '../../../domain/works/labels/time-labels';
import { MINUTE_STEP } from '../../../domain/works/times/day-time';
import { dayOfInstant, LONGEST_NIGHT_MS } from '../../../domain/works/times/days-in-zone';
import type { WorkStatus } from '../../../domain/works/work-status';
import { houseNow } from '../../../store/server-clock';
import type { OwnSegment } from './own-segments';

type Hours = Pick<OwnSegment, 'startAt' | 'endAt'>;

/** Hours that only touch don't overlap. */
export const overlap = (a: Hours, b: Hours) =>
  Date.parse(a.startAt) < Date.parse(b.endAt) && Date.parse(b.startAt) < Date.parse(a.endAt);

const QUARTER_MS = MINUTE_STEP * MINUTE_MS;

interface Plan {
  plannedStartAt: string | null;
  plannedEndAt: string | null;
  status?: WorkStatus;
}

/** Without a planned end, for an hour. */
function plannedTime({ plannedStartAt, plannedEndAt }: Plan): [start: number, end: number] {
  const start = Date.parse(plannedStartAt ?? '');
  return [start, plannedEndAt === null ? start + HOUR_MS : Date.parse(plannedEndAt)];
}

const hoursFrom = (start: number, end: number): Hours => ({
  startAt: new Date(start).toISOString(),
  endAt: new Date(end).toISOString(),
});

/**
 * From the planned start until now, if it was today and nothing is recorded since; but the planned time, or what recorded
 * hours leave of it, once that is more than an hour gone: whoever tells the whole day in the evening hasn't worked on its
 * first job until then. Nor has whoever tells a job after the next one, whose time is over too. Else the last hour, or what of
 * it comes after the hours that are. On the quarter, as people tell their hours.
 */
export function proposedHours(
  now: Date,
  timeZone: string,
  segments: readonly OwnSegment[],
  plannedStartAt: string | null = null,
  plannedEndAt: string | null = null,
  otherPlans: readonly Plan[] = [],
): Hours {
  const end = Math.floor(now.getTime() / QUARTER_MS) * QUARTER_MS;
  const hours = (start: number, until = end) => hoursFrom(start, until);
  const inTheWay = (start: number, until = end) => segments.filter((segment) => overlap(segment, hours(start, until)));

  const [plannedStart, plannedEnd] = plannedTime({ plannedStartAt, plannedEndAt });
  const isOn = (instant: number) => dayOfInstant(new Date(instant), timeZone) === dayOfInstant(now, timeZone);
  // A plan that goes on past midnight is one for today too, unless it takes two days.
  const isToday = isOn(plannedStart) || (isOn(plannedEnd) && plannedEnd - plannedStart <= LONGEST_NIGHT_MS);
  if (isToday && now.getTime() - plannedEnd > HOUR_MS) {
    const left = longestFree(plannedStart, plannedEnd, segments);
    if (left) return hours(...left);
  } else if (isToday) {
    const start = quarterFrom(plannedStart);
    const jobs = otherPlans.filter(({ status }) => status !== 'canceled');
    const jobsSince = jobs
      .map(plannedTime)
      .filter(([from, to]) => from > plannedStart && to > plannedEnd && to <= now.getTime());
    const until = Math.min(end, ...jobsSince.map(([from]) => Math.max(from, plannedEnd)));
    if (start < until && inTheWay(start, until).length === 0) return hours(start, until);
  }

  const hourAgo = end - HOUR_MS;
  const free = Math.max(hourAgo, ...inTheWay(hourAgo).map(({ endAt }) => Date.parse(endAt)));
  return hours(Math.min(quarterFrom(free), end));
}

/** Jobs before it that took longer than planned move a plan along. */
export function movedAlong(plan: Plan, segments: readonly Hours[]): Plan {
  const [start, end] = plannedTime(plan);
  const inOrder = segments.toSorted((one, other) => Date.parse(one.startAt) - Date.parse(other.startAt));
  const free = inOrder.reduce(
    (from, { startAt, endAt }) => (Date.parse(startAt) <= from ? Math.max(from, Date.parse(endAt)) : from),
    start,
  );
  if (!(free > start)) return plan;
  const { startAt, endAt } = hoursFrom(quarterFrom(free), quarterFrom(free) + end - start);
  return { plannedStartAt: startAt, plannedEndAt: endAt };
}

/**
 * What recorded hours leave of a job that was planned for an earlier day; null for any other. Of one that took several days
 * nobody can tell the hours, only that they needn't be today's.
 */
export function leftOfEarlierPlan(
  now: Date,
  timeZone: string,
  segments: readonly OwnSegment[],
  plan: Plan,
): Hours | null {
  const [start, end] = plannedTime(plan);
  const endDay = dayOfInstant(new Date(end), timeZone);
  if (!endDay || endDay >= dayOfInstant(now, timeZone)!) return null;
  if (end - start > LONGEST_NIGHT_MS) return hoursFrom(end, end);
  const left = longestFree(start, end, segments);
  return left ? hoursFrom(...left) : null;
}

/** What recorded hours leave of a time; of several parts the longest. */
function longestFree(start: number, end: number, segments: readonly Hours[]): [start: number, end: number] | undefined {
  let free: [number, number][] = [[start, end]];
  for (const { startAt, endAt } of segments) {
    free = free.flatMap(([from, to]): typeof free => [
      [from, Math.min(to, Date.parse(startAt))],
      [Math.max(from, Date.parse(endAt)), to],
    ]);
    free = free.filter(([from, to]) => from < to);
  }
  return free.toSorted(([from, to], [otherFrom, otherTo]) => otherTo - otherFrom - (to - from))[0];
}

const quarterFrom = (instant: number): number => Math.ceil(instant / QUARTER_MS) * QUARTER_MS;

/** The recorded hours in the way of others: "#1042 (09:00–10:30), un altro intervento (11:00–12:00)"; null for none. */
export function overlappedHours(
  startAt: string,
  endAt: string,
  segments: readonly OwnSegment[],
  editedId: string | null,
  timeZone: string,
): string | null {
  const inTheWay = segments.filter((segment) => segment.id !== editedId && overlap(segment, { startAt, endAt }));
  const labels = inTheWay.map((segment) => `${segment.workLabel} (${periodLabel(segment, timeZone, houseNow())})`);
  return labels.join(', ') || null;
}

export function overlapWarning(...asked: Parameters<typeof overlappedHours>): string | null {
  const hours = overlappedHours(...asked);
  return hours && `Si sovrappone alle ore di ${hours}`;
}
