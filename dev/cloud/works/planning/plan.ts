import type { WorkKind, WorkPriority } from '../../../../src/api/schema-enums';
import { type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import { demandMyCustomer } from '../../customers/my-customers';
import { refusal } from '../../refusal';
import type { WorkRecord } from '../records';
import { demandScope, holds, type Duty, type Scope } from '../rights';
import {
  changeWork,
  demandNotInvoiced,
  demandStaffMember,
  demandUnblocked,
  openWork,
  refuseWork,
  workAt,
} from '../work';

interface WorkFields {
  title?: string | null;
  instructions?: string | null;
  performedWork?: string | null;
  plannedStartAt?: string | null;
  plannedEndAt?: string | null;
  customerId?: string | null;
  addressId?: string | null;
  priority?: WorkPriority | null;
  assignedStaffIds?: string[] | null;
  remindDaysBefore?: number | null;
  checklistTemplateId?: string | null;
}

export type NewWork = WorkFields & { kind: WorkKind };

const LAST_REMIND_DAYS = 365;

/** Where a work is done belongs to whom it is done for, and when it ends follows when it begins. */
function demandSound({ state }: CloudContext, work: WorkRecord): void {
  const { plannedStartAt, plannedEndAt, customerId, addressId, remindDaysBefore, checklistTemplateId } = work;
  const { businessId } = state.locations.get(work.locationId)!;
  if (plannedEndAt !== null && (plannedStartAt === null || plannedEndAt <= plannedStartAt)) {
    throw refuseWork('status_contradicts_planned_dates');
  }
  if (customerId !== null && state.customers.get(customerId)?.businessId !== businessId) {
    throw refuseWork('work_customer_not_found');
  }
  if (addressId !== null && customerId === null) throw refuseWork('work_address_requires_customer');
  if (addressId !== null && state.addresses.get(addressId)?.customerId !== customerId) {
    throw refuseWork('work_address_not_found');
  }
  if (work.assignedStaffIds.some((id) => state.staffMembers.get(id)?.locationId !== work.locationId)) {
    throw refuseWork('not_a_staff_member');
  }
  if (work.kind === 'TASK' && customerId !== null) throw refuseWork('work_task_not_allowed');
  if (work.kind === 'INTERVENTION' && (remindDaysBefore !== null || checklistTemplateId !== null)) {
    throw refuseWork('work_intervention_not_allowed');
  }
  if (remindDaysBefore !== null && (remindDaysBefore < 0 || remindDaysBefore > LAST_REMIND_DAYS)) {
    throw refuseWork('work_remind_days_invalid');
  }
  if (
    checklistTemplateId !== null &&
    state.checklistTemplates.get(checklistTemplateId)?.locationId !== work.locationId
  ) {
    throw refuseWork('checklist_template_not_found');
  }
}

/** Technicians plan for themselves, unless they may send others too. */
function assigned(context: CloudContext, locationId: string, scope: Scope, wanted?: string[] | null): string[] {
  if (scope === 'office') return wanted ?? [];
  if (wanted && wanted.length > 0) {
    demandAssigning(context, locationId);
    return wanted;
  }
  return [demandStaffMember(context, locationId).id];
}

function demandAssigning(context: CloudContext, locationId: string): void {
  if (!holds(context, locationId, 'workSelf.assignOthers')) {
    throw refusal('PERMISSION_DENIED', undefined, { permission: 'workSelf.assignOthers' });
  }
}

/** What a work has before anybody said more about it. */
export const UNPLANNED = {
  title: null,
  instructions: null,
  performedWork: null,
  priority: 'medium',
  customerId: null,
  addressId: null,
  contractId: null,
  plannedStartAt: null,
  plannedEndAt: null,
  doneAt: null,
  invoicedAt: null,
  tagIds: [],
  remindDaysBefore: null,
  checklistTemplateId: null,
  notes: [],
  extensions: [],
  assets: [],
  signature: null,
} as const;

/** Only what was filled in: an empty field is like an absent one. */
const filled = <Fields extends object>(fields: Fields) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value != null)) as {
    [Name in keyof Fields]?: NonNullable<Fields[Name]>;
  };

const isUntold = ({ title, instructions }: WorkRecord) => !title?.trim() && !instructions?.trim();

export function planWork(context: CloudContext, locationId: string, input: NewWork): WorkRecord {
  const { state, clock } = context;
  const scope = demandScope(context, locationId, input.kind, 'create');
  if (scope === 'own') {
    demandUnblocked(context, locationId);
    if (input.customerId) demandMyCustomer(context, locationId, input.customerId);
  }
  const createdAt = context.nextInstant();
  const works = state.works.where('locationId', locationId);
  const work: WorkRecord = {
    ...UNPLANNED,
    ...filled(input),
    kind: input.kind,
    id: clock.newId(),
    locationId,
    number: works.reduce((last, { number }) => Math.max(last, number), 0) + 1,
    status: input.plannedStartAt ? 'scheduled' : 'to_schedule',
    assignedStaffIds: assigned(context, locationId, scope, input.assignedStaffIds),
    createdAt,
    updatedAt: createdAt,
    receivedAt: createdAt,
  };
  if (isUntold(work)) throw refusal('BAD_REQUEST', undefined, { message: 'A work without a word of what to do' });
  demandSound(context, work);
  return state.works.put(work);
}

export const createWork = ({ locationId, input }: AtLocation & { input: NewWork }, context: CloudContext) =>
  planWork(context, locationId, input);

/** What changing a field takes; the rest of a work is planned by whoever may create one. */
const DUTIES: Partial<Record<keyof WorkFields, Duty>> = { performedWork: 'report' };

/** What an invoice already tells. */
const INVOICED: readonly (keyof WorkFields)[] = [
  'plannedStartAt',
  'plannedEndAt',
  'instructions',
  'customerId',
  'addressId',
];

export function updateWork(
  { locationId, input: { id, ...changes } }: AtLocation & { input: WorkFields & { id: string } },
  context: CloudContext,
): WorkRecord {
  const names = Object.keys(changes) as (keyof WorkFields)[];
  const duties = new Set(names.map((name) => DUTIES[name] ?? 'create'));
  let work = workAt(context, locationId, id);
  for (const duty of duties) {
    const opened = openWork(context, locationId, id, duty);
    work = opened.work;
    if (opened.scope === 'own' && changes.assignedStaffIds) demandAssigning(context, locationId);
  }
  if (names.some((name) => INVOICED.includes(name))) demandNotInvoiced(work);
  const { priority, assignedStaffIds, ...others } = changes;
  const changed: WorkRecord = { ...work, ...others, ...filled({ priority, assignedStaffIds }) };
  demandSound(context, changed);
  return changeWork(context, changed, { status: statusWithDates(changed) });
}

/** A date is what a work was waiting for. */
function statusWithDates({ status, plannedStartAt }: WorkRecord): WorkRecord['status'] {
  if (status === 'to_schedule' && plannedStartAt !== null) return 'scheduled';
  return status === 'scheduled' && plannedStartAt === null ? 'to_schedule' : status;
}
