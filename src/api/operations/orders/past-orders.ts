import { operation } from '../../operation';
import type { OrderPage, ServerOrder } from './orders';

export const PosArchiveCanceledOrdersDocument = operation<
  { archiveCanceledOrders: boolean },
  { input: { locationId: string; orderIds: readonly string[] } }
>('mutation PosArchiveCanceledOrders($input: ArchiveCanceledOrdersInput!)', {
  archiveCanceledOrders: { $: 'input: $input' },
});

export type ArchivedOrdersPage = OrderPage<Pick<ServerOrder, 'createdAt' | 'id'>> & { endCursor: string | null };

/** Newest first. */
export const PosArchivedCanceledOrdersDocument = operation<
  { ordersByLocation: ArchivedOrdersPage },
  { locationId: string; first: number; after: string | null }
>('query PosArchivedCanceledOrders($locationId: ID!, $first: Int!, $after: String)', {
  ordersByLocation: {
    $: 'locationId: $locationId, status: canceled, archived: true, first: $first, after: $after',
    hasMore: true,
    endCursor: true,
    nodes: { id: true, createdAt: true },
  },
});

export type DiscardedOrder = Pick<
  ServerOrder,
  'channel' | 'createdAt' | 'displayNumber' | 'id' | 'tableId' | 'totalCents'
>;

/** Answered only to who has just given their password again. */
export const PosDiscardedOrdersDocument = operation<
  { ordersByLocation: OrderPage<DiscardedOrder> },
  { locationId: string; first: number }
>('query PosDiscardedOrders($locationId: ID!, $first: Int!)', {
  ordersByLocation: {
    $: 'locationId: $locationId, status: discarded, includeDiscarded: true, first: $first',
    hasMore: true,
    nodes: { id: true, displayNumber: true, channel: true, tableId: true, totalCents: true, createdAt: true },
  },
});
