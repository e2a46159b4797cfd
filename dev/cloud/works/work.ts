/*
 * Finds works and decides who may touch them, by throwing a refusal at the first rule that fails.
 * openWork is the way in: it takes the work at the location, asks the scope for the work's kind,
 * and for the scope "own" also demands an active staff member who is assigned and not blocked by
 * late works. changeWork stores what an operation then changes.
 */
import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import { overdueWorksOf } from './deadline';
import type { StaffMemberRecord, WorkRecord } from './records';
import { demandScope, type Duty, type Scope } from './rights';

/**
 * Makes the refusal without throwing it, so callers have to write the throw.
 */
export const refuseWork = (rule: string, details?: object) =>
  refusal('WORK_VALIDATION_ERROR', rule, details && { details });

export const notFound = (what: string) => refusal('NOT_FOUND', undefined, { message: `No such ${what}` });

export const staffMemberOf = ({ state, user }: CloudContext, locationId: string): StaffMemberRecord | undefined =>
  state.staffMembers.where('userId', user.id).find((member) => member.locationId === locationId);

export function demandStaffMember(context: CloudContext, locationId: string): StaffMemberRecord {
  const member = staffMemberOf(context, locationId);
  if (!member) throw refuseWork('not_a_staff_member');
  if (!member.active) throw refuseWork('staff_member_inactive');
  return member;
}

export function workAt({ state }: CloudContext, locationId: string, id: string): WorkRecord {
  const work = state.works.get(id);
  // A work that doesn't exist gives undefined here, so one comparison covers both that and another
  // location's work, with the same answer.
  if (work?.locationId !== locationId) throw notFound('work');
  return work;
}

export interface OpenedWork {
  work: WorkRecord;
  scope: Scope;
}

/** The work, for somebody who may do this to it now. */
export function openWork(context: CloudContext, locationId: string, id: string, duty: Duty): OpenedWork {
  const work = workAt(context, locationId, id);
  const scope = demandScope(context, locationId, work.kind, duty);
  if (scope === 'own') demandOwn(context, work);
  // Changing the status is the one duty still open on a canceled work.
  if (work.status === 'canceled' && duty !== 'status') throw refuseWork('work_canceled_read_only');
  return { work, scope };
}

function demandOwn(context: CloudContext, work: WorkRecord): void {
  const { id } = demandStaffMember(context, work.locationId);
  if (!work.assignedStaffIds.includes(id)) throw refuseWork('work_not_assigned_to_me');
  demandUnblocked(context, work.locationId, work.id);
}

/** Whoever let a deadline pass may do nothing but close what is late. */
export function demandUnblocked(context: CloudContext, locationId: string, workId?: string): void {
  const overdue = overdueWorksOf(context, locationId, staffMemberOf(context, locationId)?.id);
  // With work A late, A passes while B, or a call that names no work, is refused.
  if (overdue.length > 0 && !overdue.some(({ id }) => id === workId)) throw refuseWork('work_overdue_blocked');
}

/**
 * The new updatedAt comes last so that the changes can't set it; without changes the work is just
 * stamped anew.
 */
export const changeWork = (context: CloudContext, work: WorkRecord, changes: Partial<WorkRecord> = {}): WorkRecord =>
  context.state.works.put({ ...work, ...changes, updatedAt: context.nextInstant() });

/** What the office has billed stands as it was billed; only hours may still be put right. */
export function demandNotInvoiced({ invoicedAt }: WorkRecord): void {
  if (invoicedAt !== null) throw refuseWork('work_already_invoiced');
}
