/*
 * Goes between the stored instants of a recorded segment and the day and time that a form shows.
 * segmentWindow gives the form its starting window, and hoursChange turns the shown window back
 * into the ends that differ from the segment.
 */
import type { UpdateWorkSegmentInput } from '../../../../api/operations/works/work-changes';
import type { RemoteSegment } from '../../../../api/operations/works/works';
import { defaultHoursWindow, type DayTimeWindow } from '../../../../domain/works/times/day-time';
import { hoursOf, windowOf } from '../../../compile/hours/own-hours';
import { STEP_PROBLEM_TEXT } from '../../../planning/create/model/steps';

export const segmentWindow = (
  segment: Pick<RemoteSegment, 'startAt' | 'endAt'>,
  now: Date,
  timeZone: string,
): DayTimeWindow => windowOf(segment, timeZone) ?? defaultHoursWindow(now, timeZone);

type HoursChange = { ok: true; ends: Omit<UpdateWorkSegmentInput, 'id'> | null } | { ok: false; problem: string };

/** Only the ends that were moved: the others keep the seconds that nobody sees here. */
export function hoursChange(
  segment: Pick<RemoteSegment, 'startAt' | 'endAt'>,
  shown: DayTimeWindow,
  timeZone: string,
): HoursChange {
  const hours = hoursOf(shown, segment, timeZone);
  if (!hours) return { ok: false, problem: STEP_PROBLEM_TEXT.end_not_after_start };
  const ends: Omit<UpdateWorkSegmentInput, 'id'> = {};
  // An exact comparison of text: an end counts as unmoved only if hoursOf hands back the segment's
  // own string for it.
  if (hours.startAt !== segment.startAt) ends.startAt = hours.startAt;
  if (hours.endAt !== segment.endAt) ends.endAt = hours.endAt;
  // An empty object would be truthy, so null is what tells the caller that no end moved.
  return { ok: true, ends: ends.startAt || ends.endAt ? ends : null };
}
