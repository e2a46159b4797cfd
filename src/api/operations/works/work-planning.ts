import { type AnswerOf, flag, listOf, number, numberOrNull, text, textOrNull, value } from '../../fields-of';
import type { Uom } from '../../../domain/works/units-of-measure';
import type { RecurrenceEndMode, RecurrenceFrequency } from '../../schema-enums';
import { operation } from '../../operation';
import { STAFF_NAME } from './works';

// What a plan is made of: people, tags, services and times.

interface AtLocation {
  locationId: string;
}

const STAFF_MEMBER = { ...STAFF_NAME, active: flag };
export interface StaffMember extends AnswerOf<typeof STAFF_MEMBER> {}

export const PosStaffMembersDocument = operation<AtLocation>('query PosStaffMembers($locationId: ID!)')({
  staffMembers: listOf({ $: 'locationId: $locationId', ...STAFF_MEMBER }),
});

export const PosWorkTagsDocument = operation<AtLocation>('query PosWorkTags($locationId: ID!)')({
  workTags: listOf({ $: 'locationId: $locationId', id: text, name: text, color: textOrNull, order: number }),
});

const WORK_CATALOG_ITEM = {
  productId: text,
  name: text,
  uom: value<Uom | null>(),
  hourly: flag,
  unitPriceCents: numberOrNull,
  vatRate: numberOrNull,
};
export interface WorkCatalogItem extends AnswerOf<typeof WORK_CATALOG_ITEM> {}

const WORK_CATALOG = {
  /** The location has no price list for works. */
  priceListMissing: flag,
  items: listOf(WORK_CATALOG_ITEM),
};
export interface WorkCatalog extends AnswerOf<typeof WORK_CATALOG> {}

export const PosWorkCatalogDocument = operation<AtLocation>('query PosWorkCatalog($locationId: ID!)')({
  workCatalog: { $: 'locationId: $locationId', ...WORK_CATALOG },
});

export interface WorkRecurrenceRuleInput {
  startAt: string;
  frequency: RecurrenceFrequency;
  interval: number;
  endMode: RecurrenceEndMode;
  durationMinutes?: number;
  count?: number;
  endDate?: string;
}

export const PosPreviewRecurringWorksDocument = operation<AtLocation & { rule: WorkRecurrenceRuleInput }>(
  'query PosPreviewRecurringWorks($locationId: ID!, $rule: WorkRecurrenceRuleInput!)',
)({ previewRecurringWorks: value<string[]>({ $: 'locationId: $locationId, rule: $rule' }) });
