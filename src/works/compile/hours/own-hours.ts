import { joined } from '../../../domain/joined';
import { MINUTE_MS } from '../../../domain/time/time-zone';
import { isOpenWork, type FieldSegment, type FieldWork } from '../../../domain/works/field-work';
import { periodsLabel } from '../../../domain/works/labels/time-labels';
import { staffNamesLabel } from '../../../domain/works/labels/work-labels';
import {
  wallKey,
  wallOfInstant,
  wallToInstant,
  type DayTime,
  type DayTimeWindow,
} from '../../../domain/works/times/day-time';
import { dayOfInstant } from '../../../domain/works/times/days-in-zone';

/**
 * The hours that a technician may correct here, the latest last: their own, or those that the cloud hasn't given to anybody
 * yet. As long as nobody has asked the cloud who they are, any hours may be theirs.
 */
export const ownHoursOf = (
  { segments }: Pick<FieldWork, 'segments'>,
  staffMemberId: string | null | undefined,
): FieldSegment[] =>
  segments
    .filter(
      (segment) => staffMemberId === undefined || !segment.staffMemberId || segment.staffMemberId === staffMemberId,
    )
    .toSorted((one, other) => Date.parse(one.startAt) - Date.parse(other.startAt));

/**
 * Whether somebody who ends a work is asked for their hours first: others have told theirs, or they themselves only those of
 * earlier days. As long as this device doesn't know who they are, the hours that are there may be theirs, and nobody is asked.
 */
export function isAskedForHours(
  work: Pick<FieldWork, 'assignedStaffIds' | 'segments' | 'status'>,
  staffMemberId: string | null | undefined,
  timeZone: string,
  now: Date,
): boolean {
  const isAssigned = work.assignedStaffIds.some((id) => id === staffMemberId);
  if (!isOpenWork(work) || !isAssigned || work.segments.length === 0) return false;
  const today = dayOfInstant(now, timeZone)!;
  return ownHoursOf(work, staffMemberId).every(({ endAt }) => dayOfInstant(endAt, timeZone)! < today);
}

/** Who was to do a work and has told no hours of it. */
export const staffWithoutHours = ({ assignedStaff, segments }: Pick<FieldWork, 'assignedStaff' | 'segments'>) =>
  assignedStaff.filter(({ id }) => !segments.some(({ staffMemberId }) => staffMemberId === id));

/** One's own hours, then those of others with their names: "10:00 – 11:00, Anna Riva 09:00 – 10:00". */
export function hoursByPerson(
  work: Pick<FieldWork, 'assignedStaff' | 'segments'>,
  staffMemberId: string | null | undefined,
  timeZone: string,
  now: Date,
): string {
  const own = ownHoursOf(work, staffMemberId);
  const others = work.segments.filter((segment) => !own.includes(segment));
  const theirs = [...new Set(others.map((segment) => segment.staffMemberId))].map((theirId) => {
    const name = staffNamesLabel(work.assignedStaff.filter(({ id }) => id === theirId)) ?? 'Un collega';
    const hours = others.filter((segment) => segment.staffMemberId === theirId);
    return `${name} ${periodsLabel(hours, timeZone, now)}`;
  });
  return joined(', ', periodsLabel(own, timeZone, now), ...theirs);
}

/** From one instant to another. */
export type Hours = Pick<FieldSegment, 'startAt' | 'endAt'>;

export function windowOf({ startAt, endAt }: Hours, timeZone: string): DayTimeWindow | null {
  const [start, end] = [wallOfInstant(startAt, timeZone), wallOfInstant(endAt, timeZone)];
  return start && end && { start, end };
}

/** What somebody has changed of the hours, and of which ones; null for some that are still to be recorded. */
export interface HoursEdit extends Partial<DayTimeWindow> {
  segmentId: string | null;
}

export const BOUNDS = ['start', 'end'] as const;

export const isEdited = (edit: HoursEdit | null, opening: DayTimeWindow): boolean =>
  BOUNDS.some((bound) => wallKey(edit?.[bound] ?? opening[bound]) !== wallKey(opening[bound]));

/** What wasn't touched keeps its seconds, and in the night in which an hour comes twice also which of the two it was. */
function instantOf(time: DayTime, opened: string, timeZone: string): string | null {
  const shown = wallOfInstant(opened, timeZone);
  return shown && wallKey(shown) === wallKey(time) ? opened : wallToInstant(time, timeZone);
}

/** `opened` are the hours that the page began with. Null when the end doesn't come after the start. */
export function hoursOf({ start, end }: DayTimeWindow, opened: Hours, timeZone: string): Hours | null {
  const startAt = instantOf(start, opened.startAt, timeZone);
  const endAt = instantOf(end, opened.endAt, timeZone);
  return startAt && endAt && minutesOf({ startAt, endAt }) > 0 ? { startAt, endAt } : null;
}

/** As they are billed: a night in which the clocks change is an hour longer or shorter than they show. */
export const minutesOf = ({ startAt, endAt }: Hours): number =>
  Math.round((Date.parse(endAt) - Date.parse(startAt)) / MINUTE_MS);
