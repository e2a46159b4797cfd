import { MINUTE_MS } from '../../../domain/time/time-zone';
import { clockLabel, MINUTE_STEP, wallOfInstant } from '../../../domain/works/times/day-time';
import { dayOfInstant } from '../../../domain/works/times/days-in-zone';
import type { OwnSegment } from './own-segments';

type Hours = Pick<OwnSegment, 'startAt' | 'endAt'>;

/** Hours that only touch don't overlap. */
export const overlap = (a: Hours, b: Hours) =>
  Date.parse(a.startAt) < Date.parse(b.endAt) && Date.parse(b.startAt) < Date.parse(a.endAt);

const HOUR_MS = 60 * MINUTE_MS;
const QUARTER_MS = MINUTE_STEP * MINUTE_MS;

/**
 * From the planned start until now, if it was today and nothing is recorded since; else the last hour, or what of it
 * comes after the hours that are. On the quarter, as people tell their hours.
 */
export function proposedHours(
  now: Date,
  timeZone: string,
  segments: readonly OwnSegment[],
  plannedStartAt: string | null = null,
): Hours {
  const end = Math.floor(now.getTime() / QUARTER_MS) * QUARTER_MS;
  const hours = (start: number): Hours => ({
    startAt: new Date(start).toISOString(),
    endAt: new Date(end).toISOString(),
  });
  const inTheWay = (start: number) => segments.filter((segment) => overlap(segment, hours(start)));

  const planned = quarterFrom(Date.parse(plannedStartAt ?? ''));
  const isToday = dayOfInstant(plannedStartAt, timeZone) === dayOfInstant(now, timeZone);
  if (isToday && planned < end && inTheWay(planned).length === 0) return hours(planned);

  const hourAgo = end - HOUR_MS;
  const free = Math.max(hourAgo, ...inTheWay(hourAgo).map(({ endAt }) => Date.parse(endAt)));
  return hours(Math.min(quarterFrom(free), end));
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
  const clock = (instant: string) => {
    const time = wallOfInstant(instant, timeZone);
    return time ? clockLabel(time.minutes) : '?';
  };
  const inTheWay = segments.filter((segment) => segment.id !== editedId && overlap(segment, { startAt, endAt }));
  const labels = inTheWay.map((segment) => `${segment.workLabel} (${clock(segment.startAt)}–${clock(segment.endAt)})`);
  return labels.join(', ') || null;
}

export function overlapWarning(...asked: Parameters<typeof overlappedHours>): string | null {
  const hours = overlappedHours(...asked);
  return hours && `Si sovrappone alle ore di ${hours}`;
}
