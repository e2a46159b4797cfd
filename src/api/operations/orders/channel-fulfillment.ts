import { type AnswerOf, flag, listOf, text, textOrNull, value } from '../../fields-of';
import { operation } from '../../operation';
import type { SalesChannel } from '../../schema-enums';

export type FulfillmentState = 'done' | 'out' | 'preparing' | 'ready';

const FULFILLMENT = {
  hasMore: flag,
  endCursor: textOrNull,
  nodes: listOf({ id: text, fulfillmentState: value<FulfillmentState | null>() }),
};
export interface FulfillmentPage extends AnswerOf<typeof FULFILLMENT> {}

/** How far the open orders of a channel are. */
export const PosChannelFulfillmentDocument = operation<{
  locationId: string;
  channel: SalesChannel;
  first: number;
  after: string | null;
}>('query PosChannelFulfillment($locationId: ID!, $channel: SalesChannel!, $first: Int!, $after: String)')({
  ordersByLocation: {
    $: 'locationId: $locationId, status: open, channel: $channel, first: $first, after: $after',
    ...FULFILLMENT,
  },
});
