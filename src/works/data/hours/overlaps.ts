import { clockLabel, defaultHoursWindow, wallOfInstant, wallToInstant } from '../../../domain/works/times/day-time';
import type { DayTimeWindow } from '../../../domain/works/times/day-time';
import type { OwnSegment } from './own-segments';

type Hours = Pick<OwnSegment, 'startAt' | 'endAt'>;

/** Hours that only touch don't overlap. */
const overlap = (a: Hours, b: Hours) =>
  Date.parse(a.startAt) < Date.parse(b.endAt) && Date.parse(b.startAt) < Date.parse(a.endAt);

/** The hour until now, or what of it comes after the hours that are already recorded. */
export function proposedHoursWindow(now: Date, timeZone: string, segments: readonly OwnSegment[]): DayTimeWindow {
  const window = defaultHoursWindow(now, timeZone);
  const [startAt, endAt] = [wallToInstant(window.start, timeZone), wallToInstant(window.end, timeZone)];
  if (startAt === null || endAt === null) return window;
  const taken = segments.filter((segment) => overlap(segment, { startAt, endAt }));
  if (taken.length === 0) return window;
  const free = Math.max(...taken.map((segment) => Date.parse(segment.endAt)));
  const start = free < Date.parse(endAt) ? wallOfInstant(new Date(free), timeZone) : null;
  return { start: start ?? window.end, end: window.end };
}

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
