import { isOpenWork, type FieldWork } from '../../../src/domain/works/field-work';
import { dayOfInstant } from '../../../src/domain/works/times/days-in-zone';
import { ownHoursOf } from '../../../src/works/compile/hours/own-hours';

/** Whether the page asks somebody who ends a work for their hours first: they have told none there, or only of earlier days. */
export function isAskedForHours(
  work: Pick<FieldWork, 'assignedStaffIds' | 'segments' | 'status'>,
  staffMemberId: string,
  timeZone: string,
  now: Date,
): boolean {
  if (!isOpenWork(work) || !work.assignedStaffIds.includes(staffMemberId) || work.segments.length === 0) return false;
  const today = dayOfInstant(now, timeZone)!;
  return ownHoursOf(work, staffMemberId).every(({ endAt }) => dayOfInstant(endAt, timeZone)! < today);
}
