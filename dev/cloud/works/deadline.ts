/*
 * Tells which works are past their closing deadline, and which of those hold up a technician at a
 * location. The deadline itself comes from the domain code shared with src, fed with the time zone
 * of the work's location.
 */
import { closeDeadlineOf, isCloseBlocked } from '../../../src/domain/works/times/close-deadline';
import type { CloudContext } from '../context';
import { timeZoneAt } from '../orders/house-time';
import type { CloudState } from '../state';
import type { WorkRecord } from './records';
import { isOfficeOf } from './rights';

export function deadlineOf(state: CloudState, work: WorkRecord): string | null {
  // The records' statuses are brought to lower case before closeDeadlineOf gets them.
  const extensions = work.extensions.map((extension) => ({ ...extension, status: extension.status.toLowerCase() }));
  return closeDeadlineOf(work, extensions, timeZoneAt(state, work.locationId));
}

export function isOverdue({ state, clock }: Pick<CloudContext, 'clock' | 'state'>, work: WorkRecord): boolean {
  const now = new Date(clock.now()).toISOString();
  const planned = work.plannedEndAt ?? work.plannedStartAt;
  // Compared as text, which gives the order in time only while both are written like toISOString.
  // A work without any planned time is never overdue.
  if (planned === null || planned > now) return false;
  return isCloseBlocked({ status: work.status, archivedAt: null }, deadlineOf(state, work), now);
}

/** What blocks a technician. The office isn't blocked by the works it may always change. */
export function overdueWorksOf(context: CloudContext, locationId: string, staffId: string | undefined): WorkRecord[] {
  if (!staffId) return [];
  return context.state.works
    .where('locationId', locationId)
    .filter((work) => work.assignedStaffIds.includes(staffId) && isOverdue(context, work))
    .filter(({ kind }) => !isOfficeOf(context, locationId, kind));
}
