import { graphql } from '../graphql-executor';
import type { OrderPage, ServerOrder } from './orders';

export const PosArchiveCanceledOrdersDocument = graphql<
  { archiveCanceledOrders: boolean },
  { input: { locationId: string; orderIds: readonly string[] } }
>(`
  mutation PosArchiveCanceledOrders($input: ArchiveCanceledOrdersInput!) {
    archiveCanceledOrders(input: $input)
  }
`);

export type ArchivedOrdersPage = OrderPage<Pick<ServerOrder, 'createdAt' | 'id'>> & { endCursor: string | null };

/** Newest first. */
export const PosArchivedCanceledOrdersDocument = graphql<
  { ordersByLocation: ArchivedOrdersPage },
  { locationId: string; first: number; after: string | null }
>(`
  query PosArchivedCanceledOrders($locationId: ID!, $first: Int!, $after: String) {
    ordersByLocation(locationId: $locationId, status: canceled, archived: true, first: $first, after: $after) {
      hasMore
      endCursor
      nodes {
        id
        createdAt
      }
    }
  }
`);

export type DiscardedOrder = Pick<
  ServerOrder,
  'channel' | 'createdAt' | 'displayNumber' | 'id' | 'tableId' | 'totalCents'
>;

/** Answered only to who has just given their password again. */
export const PosDiscardedOrdersDocument = graphql<
  { ordersByLocation: OrderPage<DiscardedOrder> },
  { locationId: string; first: number }
>(`
  query PosDiscardedOrders($locationId: ID!, $first: Int!) {
    ordersByLocation(locationId: $locationId, status: discarded, includeDiscarded: true, first: $first) {
      hasMore
      nodes {
        id
        displayNumber
        channel
        tableId
        totalCents
        createdAt
      }
    }
  }
`);
