import { type AnswerOf, flag, listOf, number, numberOrNull, orNull, text, textOrNull, value } from '../../fields-of';
import type { ChecklistFieldKind, QuantityMode, WorkKind, WorkPriority, WorkStatus } from '../../schema-enums';
import { operation } from '../../operation';

// What the office's pages, and a technician's outside the device's own copy, ask and change at once.

export const STAFF_NAME = { id: text, firstName: textOrNull, lastName: textOrNull };
export interface StaffName extends AnswerOf<typeof STAFF_NAME> {}

export interface WorkFilterInput {
  kind?: WorkKind;
  from?: string;
  to?: string;
  statuses?: readonly WorkStatus[];
  staffMemberIds?: readonly string[];
  tagIds?: readonly string[];
  customerId?: string;
  contractId?: string;
  invoiced?: false;
  hasContract?: false;
  overdue?: true;
  search?: string;
}

/** What a list and the page of a work both show. */
const HEAD = {
  id: text,
  number: numberOrNull,
  kind: value<WorkKind>(),
  title: textOrNull,
  status: value<WorkStatus>(),
  priority: value<WorkPriority>(),
  customerId: textOrNull,
  addressId: textOrNull,
  instructions: textOrNull,
  performedWork: textOrNull,
  plannedStartAt: textOrNull,
  plannedEndAt: textOrNull,
  tagIds: listOf(text),
  assignedStaffIds: listOf(text),
  assignedStaff: listOf(STAFF_NAME),
  contractId: textOrNull,
  coveredHours: numberOrNull,
  totalSeconds: number,
};

const WORK_LIST_ITEM = {
  ...HEAD,
  address: orNull({ label: textOrNull, street: text, houseNumber: textOrNull, city: text }),
  amount: { grossCents: number, netCents: number, vatCents: number, isOverridden: flag },
};
export interface WorkListItem extends AnswerOf<typeof WORK_LIST_ITEM> {}

interface FilteredWorks {
  locationId: string;
  filter: WorkFilterInput;
}

export const PosWorksDocument = operation<FilteredWorks>('query PosWorks($locationId: ID!, $filter: WorkFilterInput)')({
  works: listOf({ $: 'locationId: $locationId, filter: $filter', ...WORK_LIST_ITEM }),
});

export const PosWorksCountDocument = operation<FilteredWorks>(
  'query PosWorksCount($locationId: ID!, $filter: WorkFilterInput)',
)({ worksCount: value<number>({ $: 'locationId: $locationId, filter: $filter' }) });

export const NOTE = { id: text, body: text, authorUserId: textOrNull, authorName: textOrNull, createdAt: text };

const CHECKLIST_FIELD = {
  fieldId: text,
  kind: value<ChecklistFieldKind>(),
  label: text,
  required: flag,
  options: listOf(text),
  min: textOrNull,
  max: textOrNull,
  unit: textOrNull,
  answer: orNull({ value: value<string | string[] | null>(), outOfRange: flag }),
};
export interface RemoteChecklistField extends AnswerOf<typeof CHECKLIST_FIELD> {}

const SEGMENT = {
  id: text,
  workId: text,
  staffMemberId: text,
  startAt: text,
  endAt: text,
  note: textOrNull,
  workProductId: textOrNull,
};
export interface RemoteSegment extends AnswerOf<typeof SEGMENT> {}

/** Quantities are decimal texts with a point. */
const LINE = {
  id: text,
  workId: text,
  productId: textOrNull,
  contractLineId: textOrNull,
  name: text,
  quantity: textOrNull,
  /** As the cloud works it out. */
  resolvedQuantity: textOrNull,
  imputedSeconds: number,
  quantityMode: value<QuantityMode>(),
  billing: text,
  unitPriceCents: numberOrNull,
  vatRate: number,
  uom: textOrNull,
  amountCents: numberOrNull,
  hourly: flag,
  /** The hours beyond the contract's package. */
  hourBankOverrun: orNull({ availableHours: text, billableHours: text }),
};
export interface RemoteLine extends AnswerOf<typeof LINE> {}

const CONTACT = {
  id: text,
  addressId: textOrNull,
  firstName: textOrNull,
  lastName: textOrNull,
  denomination: textOrNull,
  phone: textOrNull,
  email: textOrNull,
};
export interface RemoteContact extends AnswerOf<typeof CONTACT> {}

const WORK = {
  ...HEAD,
  businessId: text,
  locationId: text,
  checklistTemplateId: textOrNull,
  remindDaysBefore: numberOrNull,
  receivedAt: textOrNull,
  createdAt: text,
  updatedAt: text,
  /** Only the office is told. */
  doneAt: textOrNull,
  checklist: orNull({ fields: listOf(CHECKLIST_FIELD) }),
  address: orNull({
    label: textOrNull,
    street: text,
    houseNumber: textOrNull,
    postalCode: text,
    province: textOrNull,
    city: text,
  }),
  contacts: listOf(CONTACT),
  contract: orNull({ id: text, number: textOrNull, name: textOrNull }),
  notes: listOf(NOTE),
  amount: {
    netCents: number,
    vatCents: number,
    grossCents: number,
    isOverridden: flag,
    byVatRate: listOf({ vatRate: number, netCents: number, vatCents: number, grossCents: number }),
  },
  segments: listOf(SEGMENT),
  lines: listOf(LINE),
};
export interface RemoteWork extends AnswerOf<typeof WORK> {}

export const PosWorkDocument = operation<{ locationId: string; id: string }>(
  'query PosWork($locationId: ID!, $id: ID!)',
)({ work: orNull({ $: 'locationId: $locationId, id: $id', ...WORK }) });
