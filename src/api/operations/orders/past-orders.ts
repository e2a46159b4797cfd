import { type AnswerOf, flag, listOf, number, text, textOrNull, value } from '../../fields-of';
import { operation } from '../../operation';
import type { SalesChannel } from '../../schema-enums';

export const PosArchiveCanceledOrdersDocument = operation<{
  input: { locationId: string; orderIds: readonly string[] };
}>('mutation PosArchiveCanceledOrders($input: ArchiveCanceledOrdersInput!)')({
  archiveCanceledOrders: value<boolean>({ $: 'input: $input' }),
});

const ARCHIVED_ORDERS = { hasMore: flag, endCursor: textOrNull, nodes: listOf({ id: text, createdAt: text }) };
export interface ArchivedOrdersPage extends AnswerOf<typeof ARCHIVED_ORDERS> {}

/** Newest first. */
export const PosArchivedCanceledOrdersDocument = operation<{ locationId: string; first: number; after: string | null }>(
  'query PosArchivedCanceledOrders($locationId: ID!, $first: Int!, $after: String)',
)({
  ordersByLocation: {
    $: 'locationId: $locationId, status: canceled, archived: true, first: $first, after: $after',
    ...ARCHIVED_ORDERS,
  },
});

const DISCARDED_ORDER = {
  id: text,
  displayNumber: text,
  channel: value<SalesChannel>(),
  tableId: textOrNull,
  totalCents: number,
  createdAt: text,
};
export interface DiscardedOrder extends AnswerOf<typeof DISCARDED_ORDER> {}

/** Answered only to who has just given their password again. */
export const PosDiscardedOrdersDocument = operation<{ locationId: string; first: number }>(
  'query PosDiscardedOrders($locationId: ID!, $first: Int!)',
)({
  ordersByLocation: {
    $: 'locationId: $locationId, status: discarded, includeDiscarded: true, first: $first',
    hasMore: flag,
    nodes: listOf(DISCARDED_ORDER),
  },
});
