import type { Selection } from '../../fields-of';
import type { ChecklistFieldKind, QuantityMode, WorkKind, WorkPriority, WorkStatus } from '../../schema-enums';
import { operation } from '../../operation';

// What the office's pages, and a technician's outside the device's own copy, ask and change at once.

export interface StaffName {
  id: string;
  firstName: string | null;
  lastName: string | null;
}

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

interface VatAmount {
  netCents: number;
  vatCents: number;
  grossCents: number;
}

/** What a list and the page of a work both show. */
interface WorkHead {
  id: string;
  number: number | null;
  kind: WorkKind;
  title: string | null;
  status: WorkStatus;
  priority: WorkPriority;
  customerId: string | null;
  addressId: string | null;
  instructions: string | null;
  performedWork: string | null;
  plannedStartAt: string | null;
  plannedEndAt: string | null;
  tagIds: string[];
  assignedStaffIds: string[];
  assignedStaff: StaffName[];
  contractId: string | null;
  coveredHours: number | null;
  totalSeconds: number;
}

const HEAD: Selection<WorkHead> = {
  id: true,
  number: true,
  kind: true,
  title: true,
  status: true,
  priority: true,
  customerId: true,
  addressId: true,
  instructions: true,
  performedWork: true,
  plannedStartAt: true,
  plannedEndAt: true,
  tagIds: true,
  assignedStaffIds: true,
  assignedStaff: { id: true, firstName: true, lastName: true },
  contractId: true,
  coveredHours: true,
  totalSeconds: true,
};

export interface WorkListItem extends WorkHead {
  address: { label: string | null; street: string; houseNumber: string | null; city: string } | null;
  amount: VatAmount & { isOverridden: boolean };
}

interface FilteredWorks {
  locationId: string;
  filter: WorkFilterInput;
}

export const PosWorksDocument = operation<{ works: WorkListItem[] }, FilteredWorks>(
  'query PosWorks($locationId: ID!, $filter: WorkFilterInput)',
  {
    works: {
      $: 'locationId: $locationId, filter: $filter',
      ...HEAD,
      address: { label: true, street: true, houseNumber: true, city: true },
      amount: { grossCents: true, netCents: true, vatCents: true, isOverridden: true },
    },
  },
);

export const PosWorksCountDocument = operation<{ worksCount: number }, FilteredWorks>(
  'query PosWorksCount($locationId: ID!, $filter: WorkFilterInput)',
  { worksCount: { $: 'locationId: $locationId, filter: $filter' } },
);

export interface RemoteNote {
  id: string;
  body: string;
  authorUserId: string | null;
  authorName: string | null;
  createdAt: string;
}

const NOTE: Selection<RemoteNote> = { id: true, body: true, authorUserId: true, authorName: true, createdAt: true };

export interface RemoteChecklistField {
  fieldId: string;
  kind: ChecklistFieldKind;
  label: string;
  required: boolean;
  options: string[];
  min: string | null;
  max: string | null;
  unit: string | null;
  answer: { value: string | string[] | null; outOfRange: boolean } | null;
}

export interface RemoteSegment {
  id: string;
  workId: string;
  staffMemberId: string;
  startAt: string;
  endAt: string;
  note: string | null;
  workProductId: string | null;
}

/** Quantities are decimal texts with a point. */
export interface RemoteLine {
  id: string;
  workId: string;
  productId: string | null;
  contractLineId: string | null;
  name: string;
  quantity: string | null;
  /** As the cloud works it out. */
  resolvedQuantity: string | null;
  imputedSeconds: number;
  quantityMode: QuantityMode;
  billing: string;
  unitPriceCents: number | null;
  vatRate: number;
  uom: string | null;
  amountCents: number | null;
  hourly: boolean;
  /** The hours beyond the contract's package. */
  hourBankOverrun: { availableHours: string; billableHours: string } | null;
}

export interface RemoteContact {
  id: string;
  addressId: string | null;
  firstName: string | null;
  lastName: string | null;
  denomination: string | null;
  phone: string | null;
  email: string | null;
}

export interface RemoteWork extends WorkHead {
  businessId: string;
  locationId: string;
  checklistTemplateId: string | null;
  remindDaysBefore: number | null;
  checklist: { fields: RemoteChecklistField[] } | null;
  address: {
    label: string | null;
    street: string;
    houseNumber: string | null;
    postalCode: string;
    province: string | null;
    city: string;
  } | null;
  contacts: RemoteContact[];
  receivedAt: string | null;
  contract: { id: string; number: string | null; name: string | null } | null;
  createdAt: string;
  updatedAt: string;
  /** Only the office is told. */
  doneAt: string | null;
  notes: RemoteNote[];
  amount: VatAmount & { isOverridden: boolean; byVatRate: (VatAmount & { vatRate: number })[] };
  segments: RemoteSegment[];
  lines: RemoteLine[];
}

export const PosWorkDocument = operation<{ work: RemoteWork | null }, { locationId: string; id: string }>(
  'query PosWork($locationId: ID!, $id: ID!)',
  {
    work: {
      $: 'locationId: $locationId, id: $id',
      ...HEAD,
      businessId: true,
      locationId: true,
      checklistTemplateId: true,
      remindDaysBefore: true,
      receivedAt: true,
      createdAt: true,
      updatedAt: true,
      doneAt: true,
      checklist: {
        fields: {
          fieldId: true,
          kind: true,
          label: true,
          required: true,
          options: true,
          min: true,
          max: true,
          unit: true,
          answer: { value: true, outOfRange: true },
        },
      },
      address: { label: true, street: true, houseNumber: true, postalCode: true, province: true, city: true },
      contacts: {
        id: true,
        addressId: true,
        firstName: true,
        lastName: true,
        denomination: true,
        phone: true,
        email: true,
      },
      contract: { id: true, number: true, name: true },
      notes: NOTE,
      amount: {
        netCents: true,
        vatCents: true,
        grossCents: true,
        isOverridden: true,
        byVatRate: { vatRate: true, netCents: true, vatCents: true, grossCents: true },
      },
      segments: {
        id: true,
        workId: true,
        staffMemberId: true,
        startAt: true,
        endAt: true,
        note: true,
        workProductId: true,
      },
      lines: {
        id: true,
        workId: true,
        productId: true,
        contractLineId: true,
        name: true,
        quantity: true,
        resolvedQuantity: true,
        imputedSeconds: true,
        quantityMode: true,
        billing: true,
        unitPriceCents: true,
        vatRate: true,
        uom: true,
        amountCents: true,
        hourly: true,
        hourBankOverrun: { availableHours: true, billableHours: true },
      },
    },
  },
);
