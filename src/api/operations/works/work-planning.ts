import type { Uom } from '../../../domain/works/units-of-measure';
import type { RecurrenceEndMode, RecurrenceFrequency } from '../../schema-enums';
import { operation } from '../../operation';
import type { StaffName } from './works';

// What a plan is made of: people, tags, services and times.

interface AtLocation {
  locationId: string;
}

export type StaffMember = StaffName & { active: boolean };

export const PosStaffMembersDocument = operation<{ staffMembers: StaffMember[] }, AtLocation>(
  'query PosStaffMembers($locationId: ID!)',
  { staffMembers: { $: 'locationId: $locationId', id: true, firstName: true, lastName: true, active: true } },
);

export interface RemoteWorkTag {
  id: string;
  name: string;
  color: string | null;
  order: number;
}

export const PosWorkTagsDocument = operation<{ workTags: RemoteWorkTag[] }, AtLocation>(
  'query PosWorkTags($locationId: ID!)',
  { workTags: { $: 'locationId: $locationId', id: true, name: true, color: true, order: true } },
);

export interface WorkCatalogItem {
  productId: string;
  name: string;
  uom: Uom | null;
  hourly: boolean;
  unitPriceCents: number | null;
  vatRate: number | null;
}

export interface WorkCatalog {
  /** The location has no price list for works. */
  priceListMissing: boolean;
  items: WorkCatalogItem[];
}

export const PosWorkCatalogDocument = operation<{ workCatalog: WorkCatalog }, AtLocation>(
  'query PosWorkCatalog($locationId: ID!)',
  {
    workCatalog: {
      $: 'locationId: $locationId',
      priceListMissing: true,
      items: { productId: true, name: true, uom: true, hourly: true, unitPriceCents: true, vatRate: true },
    },
  },
);

export interface WorkRecurrenceRuleInput {
  startAt: string;
  frequency: RecurrenceFrequency;
  interval: number;
  endMode: RecurrenceEndMode;
  durationMinutes?: number;
  count?: number;
  endDate?: string;
}

export const PosPreviewRecurringWorksDocument = operation<
  { previewRecurringWorks: string[] },
  AtLocation & { rule: WorkRecurrenceRuleInput }
>('query PosPreviewRecurringWorks($locationId: ID!, $rule: WorkRecurrenceRuleInput!)', {
  previewRecurringWorks: { $: 'locationId: $locationId, rule: $rule' },
});
