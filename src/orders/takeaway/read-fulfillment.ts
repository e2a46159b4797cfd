import type { GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosChannelFulfillmentDocument,
  type FulfillmentPage,
  type FulfillmentState,
} from '../../api/operations/orders/channel-fulfillment';
import type { AwayChannel } from './read-channel-orders';

export type FulfillmentStates = ReadonlyMap<string, FulfillmentState>;

const PAGE = 100;
const MAX_PAGES = 5;

/** How far each open order of the channel is. Only the cloud knows. */
export async function readFulfillment(
  cloud: GraphqlExecutor,
  locationId: string,
  channel: AwayChannel,
): Promise<FulfillmentStates> {
  const states = new Map<string, FulfillmentState>();
  const readPage = async (after: string | null): Promise<FulfillmentPage> => {
    const asked = { locationId, channel, first: PAGE, after };
    return (await cloud.execute(PosChannelFulfillmentDocument, asked)).ordersByLocation;
  };
  let after: string | null = null;
  for (let pages = 0; pages < MAX_PAGES; pages++) {
    const page = await readPage(after);
    for (const { id, fulfillmentState } of page.nodes) if (fulfillmentState) states.set(id, fulfillmentState);
    if (!page.hasMore || page.endCursor === null || page.endCursor === after) break;
    after = page.endCursor;
  }
  return states;
}
