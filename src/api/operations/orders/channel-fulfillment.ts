import { operation } from '../../operation';
import type { SalesChannel } from '../../schema-enums';
import type { OrderPage } from './orders';

export type FulfillmentState = 'done' | 'out' | 'preparing' | 'ready';

export type FulfillmentPage = OrderPage<{ id: string; fulfillmentState: FulfillmentState | null }> & {
  endCursor: string | null;
};

/** How far the open orders of a channel are. */
export const PosChannelFulfillmentDocument = operation<
  { ordersByLocation: FulfillmentPage },
  { locationId: string; channel: SalesChannel; first: number; after: string | null }
>('query PosChannelFulfillment($locationId: ID!, $channel: SalesChannel!, $first: Int!, $after: String)', {
  ordersByLocation: {
    $: 'locationId: $locationId, status: open, channel: $channel, first: $first, after: $after',
    hasMore: true,
    endCursor: true,
    nodes: { id: true, fulfillmentState: true },
  },
});
