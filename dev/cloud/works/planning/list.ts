import type { WorkKind, WorkStatus } from '../../../../src/api/schema-enums';
import { type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import { isOverdue, overdueWorksOf } from '../deadline';
import type { WorkRecord } from '../records';
import { scopeOf } from '../rights';
import { demandStaffMember, refuseWork, staffMemberOf } from '../work';

interface Span {
  from?: string | null;
  to?: string | null;
}

interface WorkFilter extends Span {
  kind?: WorkKind | null;
  statuses?: WorkStatus[] | null;
  staffMemberIds?: string[] | null;
  tagIds?: string[] | null;
  customerId?: string | null;
  contractId?: string | null;
  invoiced?: boolean | null;
  hasContract?: boolean | null;
  overdue?: boolean | null;
  search?: string | null;
}

/** The works that the caller may see at a location: the office's are all, a technician's own. */
export function visibleWorks(context: CloudContext, locationId: string): WorkRecord[] {
  const staffId = staffMemberOf(context, locationId)?.id;
  const scopes = {
    INTERVENTION: scopeOf(context, locationId, 'INTERVENTION', 'read'),
    TASK: scopeOf(context, locationId, 'TASK', 'read'),
  };
  return context.state.works
    .where('locationId', locationId)
    .filter(
      ({ kind, assignedStaffIds }) =>
        scopes[kind] === 'office' ||
        (scopes[kind] === 'own' && staffId !== undefined && assignedStaffIds.includes(staffId)),
    );
}

/** A work counts from its planned start to its planned end; one without a plan is at no time. */
function isWithin({ plannedStartAt, plannedEndAt }: WorkRecord, { from, to }: Span): boolean {
  if (from == null && to == null) return true;
  const start = plannedStartAt ?? plannedEndAt;
  const end = plannedEndAt ?? plannedStartAt;
  return start !== null && end !== null && (from == null || end >= from) && (to == null || start <= to);
}

function searchedText({ state }: CloudContext, work: WorkRecord): string {
  const customer = state.customers.get(work.customerId);
  const address = state.addresses.get(work.addressId);
  return [
    `#${work.number}`,
    work.title,
    work.instructions,
    work.performedWork,
    customer?.companyName,
    customer?.firstName,
    customer?.lastName,
    address?.street,
    address?.houseNumber,
    address?.city,
  ]
    .filter(Boolean)
    .join(' ')
    .toLowerCase();
}

const sharesOne = (wanted: readonly string[] | null | undefined, held: readonly string[]) =>
  !wanted || wanted.length === 0 || wanted.some((id) => held.includes(id));

export function findWorks(
  { locationId, filter }: AtLocation & { filter?: WorkFilter | null },
  context: CloudContext,
): WorkRecord[] {
  const wanted = filter ?? {};
  if (wanted.from && wanted.to && wanted.to < wanted.from) throw refuseWork('work_window_invalid');
  const words = wanted.search?.trim().toLowerCase().split(/\s+/) ?? [];
  return visibleWorks(context, locationId)
    .filter(
      (work) =>
        (!wanted.kind || work.kind === wanted.kind) &&
        isWithin(work, wanted) &&
        sharesOne(wanted.statuses, [work.status]) &&
        sharesOne(wanted.staffMemberIds, work.assignedStaffIds) &&
        sharesOne(wanted.tagIds, work.tagIds) &&
        (!wanted.customerId || work.customerId === wanted.customerId) &&
        (!wanted.contractId || work.contractId === wanted.contractId) &&
        (wanted.invoiced == null || (work.invoicedAt !== null) === wanted.invoiced) &&
        (wanted.hasContract == null || (work.contractId !== null) === wanted.hasContract) &&
        (wanted.overdue == null || isOverdue(context, work) === wanted.overdue),
    )
    .filter((work) => words.length === 0 || matchesAll(searchedText(context, work), words))
    .toSorted(byPlan);
}

const matchesAll = (text: string, words: readonly string[]) => words.every((word) => text.includes(word));

const LAST = '9999';
const planKey = ({ plannedStartAt, number }: WorkRecord) =>
  `${plannedStartAt ?? LAST} ${String(number).padStart(8, '0')}`;
const byPlan = (a: WorkRecord, b: WorkRecord) => (planKey(a) < planKey(b) ? -1 : 1);

export function myWorks({ locationId, filter }: AtLocation & { filter?: Span | null }, context: CloudContext) {
  const staffId = staffMemberOf(context, locationId)?.id;
  return findWorks({ locationId, filter }, context).filter(
    ({ assignedStaffIds }) => staffId !== undefined && assignedStaffIds.includes(staffId),
  );
}

export function myWorkBlock({ locationId }: AtLocation, context: CloudContext) {
  const overdue = overdueWorksOf(context, locationId, staffMemberOf(context, locationId)?.id);
  return { blocked: overdue.length > 0, overdueWorkIds: overdue.map(({ id }) => id) };
}

export function myWorkSegments(
  { locationId, from, to }: AtLocation & { from: string; to: string },
  context: CloudContext,
) {
  const { id } = demandStaffMember(context, locationId);
  return context.state.workSegments
    .where('staffMemberId', id)
    .filter(({ startAt, endAt }) => startAt < to && from < endAt)
    .map((segment) => ({ ...segment, workNumber: context.state.works.get(segment.workId)!.number }));
}
