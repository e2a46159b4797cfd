/*
 * Adds, changes and deletes the segments of time spent on works. Whatever is stored passes through
 * keepSegment, which checks the times, the overlaps and the line, so new and changed segments obey
 * the same rules. A new segment starts from openWork, an existing one from openSegment, which also
 * checks whose it is, and the work goes through changeWork once the segment is stored or deleted.
 * addHours leaves the opening of the work and the call to changeWork to its caller.
 */
import { type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import type { SegmentRecord, WorkRecord } from '../records';
import { demandScope, type Scope } from '../rights';
import { changeWork, demandStaffMember, notFound, openWork, refuseWork, workAt } from '../work';

/**
 * The workProductId is the line that the hours count towards; without it they belong to the work
 * alone.
 */
interface NewSegment {
  id?: string | null;
  startAt: string;
  endAt: string;
  staffMemberId?: string | null;
  workProductId?: string | null;
  note?: string | null;
}

/** Technicians record their own hours, the office says whose they are. */
function staffIdOf(context: CloudContext, { locationId }: WorkRecord, scope: Scope, given?: string | null): string {
  // With the scope own, a staff member named in the input is ignored.
  if (scope === 'own') return demandStaffMember(context, locationId).id;
  // A missing id is refused just like one from another location, which is why the value can be
  // returned as present below.
  if (context.state.staffMembers.get(given)?.locationId !== locationId)
    throw refuseWork('segment_staff_member_required');
  return given!;
}

function keepSegment({ state }: CloudContext, segment: SegmentRecord): SegmentRecord {
  const { id, workId, staffMemberId, startAt, endAt, workProductId } = segment;
  // The instants are compared as text, which orders them rightly as long as they are written in
  // one format. A segment of no length is refused.
  if (endAt <= startAt) throw refuseWork('segment_end_before_start');
  // Segments may touch: 09:00 to 10:00 and 10:00 to 11:00 pass, but 09:30 to 10:30 collides with
  // the first. The id is compared so that a changed segment does not collide with its own stored
  // state.
  const overlaps = (other: SegmentRecord) => other.id !== id && other.startAt < endAt && startAt < other.endAt;
  // Looks at the person's segments on whatever work, since nobody can be at two jobs at once.
  if (state.workSegments.where('staffMemberId', staffMemberId).some(overlaps)) {
    throw refuseWork('staff_member_segment_overlap');
  }
  if (workProductId !== null) {
    const line = state.workLines.get(workProductId);
    // Refuses an unknown line together with a line of another work.
    if (line?.workId !== workId) throw refuseWork('segment_line_not_service');
    // Hours can only fill a line whose service is counted by the hour.
    if (!state.workServices.get(line.serviceId)!.hourly) throw refuseWork('segment_line_not_hourly');
  }
  return state.workSegments.put(segment);
}

export function addHours(context: CloudContext, work: WorkRecord, scope: Scope, input: NewSegment): SegmentRecord {
  const id = input.id ?? context.clock.newId();
  // Checked before storing, so adding cannot replace a segment that is already there.
  if (context.state.workSegments.get(id)) throw refuseWork('segment_id_taken');
  const { startAt, endAt, note = null, workProductId = null } = input;
  const staffMemberId = staffIdOf(context, work, scope, input.staffMemberId);
  return keepSegment(context, { id, workId: work.id, staffMemberId, startAt, endAt, note, workProductId });
}

export function addWorkSegment(
  { locationId, input }: AtLocation & { input: NewSegment & { workId: string } },
  context: CloudContext,
) {
  const { work, scope } = openWork(context, locationId, input.workId, 'hours');
  const segment = addHours(context, work, scope, input);
  changeWork(context, work);
  return segment;
}

/**
 * The kind of the work decides which scope applies, so the work is looked up before the right is
 * judged. Somebody with the scope own is held to their own segments, and only then is the work
 * opened for a change.
 */
function openSegment(context: CloudContext, locationId: string, id: string) {
  const segment = context.state.workSegments.get(id);
  if (!segment) throw notFound('segment');
  const { kind } = workAt(context, locationId, segment.workId);
  const isOwn = demandScope(context, locationId, kind, 'hours') === 'own';
  if (isOwn && segment.staffMemberId !== demandStaffMember(context, locationId).id) {
    throw refuseWork('work_segment_not_mine');
  }
  return { segment, work: openWork(context, locationId, segment.workId, 'hours').work };
}

interface SegmentChanges {
  id: string;
  startAt?: string | null;
  endAt?: string | null;
  workProductId?: string | null;
  note?: string | null;
}

export function updateWorkSegment(
  { locationId, input }: AtLocation & { input: SegmentChanges },
  context: CloudContext,
) {
  const { segment, work } = openSegment(context, locationId, input.id);
  // For the times, null means unchanged. The other fields are spread as they come: left out they
  // keep their value, and null clears the note or the line.
  const { startAt, endAt, ...others } = input;
  const times = { startAt: startAt ?? segment.startAt, endAt: endAt ?? segment.endAt };
  // The merged segment is checked again as a whole. Moving just the end of 09:00 to 10:00 to 08:30
  // is refused, because the start is still 09:00.
  const changed = keepSegment(context, { ...segment, ...others, ...times });
  changeWork(context, work);
  return changed;
}

export function deleteWorkSegment({ locationId, id }: AtLocation & { id: string }, context: CloudContext) {
  const { segment, work } = openSegment(context, locationId, id);
  context.state.workSegments.delete(id);
  changeWork(context, work);
  return segment;
}
