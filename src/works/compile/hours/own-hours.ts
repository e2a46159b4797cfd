import type { FieldSegment, FieldWork } from '../../../domain/works/field-work';
import { wallDiffMinutes, wallKey, wallOfInstant, wallToInstant } from '../../../domain/works/times/day-time';
import type { DayTime, DayTimeWindow } from '../../../domain/works/times/day-time';

/**
 * The hours that a technician may correct here: their own, or those that the cloud hasn't given to anybody yet. As long
 * as nobody has asked the cloud who they are, any hours may be theirs.
 */
export const ownHoursOf = (
  { segments }: Pick<FieldWork, 'segments'>,
  staffMemberId: string | null | undefined,
): FieldSegment | undefined =>
  segments.find(
    (segment) => staffMemberId === undefined || !segment.staffMemberId || segment.staffMemberId === staffMemberId,
  );

export function windowOfSegment(segment: FieldSegment | undefined, timeZone: string): DayTimeWindow | null {
  const start = segment ? wallOfInstant(segment.startAt, timeZone) : null;
  const end = segment ? wallOfInstant(segment.endAt, timeZone) : null;
  return start && end && { start, end };
}

/** What somebody has changed of the hours, and of which ones; null for some that are still to be recorded. */
export interface HoursEdit extends Partial<DayTimeWindow> {
  segmentId: string | null;
}

export const BOUNDS = ['start', 'end'] as const;

export const isEdited = (edit: HoursEdit | null, opening: DayTimeWindow): boolean =>
  BOUNDS.some((bound) => wallKey(edit?.[bound] ?? opening[bound]) !== wallKey(opening[bound]));

/** Null for a time that no clock shows. What wasn't touched keeps its seconds, which the page doesn't show. */
function instantOf(time: DayTime, stored: string | undefined, timeZone: string): string | null {
  const shown = stored === undefined ? null : wallOfInstant(stored, timeZone);
  return shown && wallKey(shown) === wallKey(time) ? stored! : wallToInstant(time, timeZone);
}

/** Null when the end doesn't come after the start. */
export function hoursOf({ start, end }: DayTimeWindow, segment: FieldSegment | undefined, timeZone: string) {
  const startAt = instantOf(start, segment?.startAt, timeZone);
  const endAt = instantOf(end, segment?.endAt, timeZone);
  return startAt && endAt && wallDiffMinutes(start, end) > 0 ? { startAt, endAt } : null;
}
