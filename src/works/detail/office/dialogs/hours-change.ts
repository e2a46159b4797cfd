import type { UpdateWorkSegmentInput } from '../../../../api/operations/works/work-changes';
import type { RemoteSegment } from '../../../../api/operations/works/works';
import { defaultHoursWindow, wallKey, wallOfInstant } from '../../../../domain/works/times/day-time';
import type { DayTimeWindow } from '../../../../domain/works/times/day-time';
import { windowInstants } from '../sections/plan/window-instants';

export function segmentWindow(
  { startAt, endAt }: Pick<RemoteSegment, 'startAt' | 'endAt'>,
  now: Date,
  timeZone: string,
): DayTimeWindow {
  const [start, end] = [wallOfInstant(startAt, timeZone), wallOfInstant(endAt, timeZone)];
  return start && end ? { start, end } : defaultHoursWindow(now, timeZone);
}

type HoursChange = { ok: true; ends: Omit<UpdateWorkSegmentInput, 'id'> | null } | { ok: false; problem: string };

/** Only the ends that were moved: the others keep the seconds that nobody sees here. */
export function hoursChange(from: DayTimeWindow, to: DayTimeWindow, timeZone: string): HoursChange {
  const when = windowInstants(to, timeZone);
  if (!when.ok) return when;
  const ends: Omit<UpdateWorkSegmentInput, 'id'> = {};
  if (wallKey(from.start) !== wallKey(to.start)) ends.startAt = when.startAt;
  if (wallKey(from.end) !== wallKey(to.end)) ends.endAt = when.endAt;
  return { ok: true, ends: ends.startAt || ends.endAt ? ends : null };
}
