import type { OrderStatus } from '../../../src/api/schema-enums';
import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import { orderView } from './order-view';

interface AskedPage {
  locationId: string;
  status?: OrderStatus | null;
  first: number;
  after?: string | null;
  updatedAfter?: string | null;
}

/** Orders by the date of their creation, or of their last change for a till that asks what it has missed. */
export function orderPage({ locationId, status, first, after, updatedAfter }: AskedPage, context: CloudContext) {
  if (first < 1) throw refusal('BAD_REQUEST', undefined, { message: `A page of ${first} orders` });
  const { state, nextInstant } = context;
  const date = updatedAfter ? 'updatedAt' : 'createdAt';
  const known = status ? state.orders.where('status', status) : state.orders.where('locationId', locationId);
  // A place in the list rather than a count, so that orders which close between two pages move nothing.
  const asked = known
    .filter((order) => order.locationId === locationId && (!updatedAfter || order.updatedAt > updatedAfter))
    .map((order) => ({ order, cursor: `${order[date]} ${order.id}` }))
    .filter(({ cursor }) => !after || cursor > after)
    .toSorted((a, b) => (a.cursor < b.cursor ? -1 : 1));
  const page = asked.slice(0, first);
  return {
    hasMore: asked.length > page.length,
    endCursor: page.at(-1)?.cursor ?? null,
    serverTime: nextInstant(),
    nodes: page.map(({ order }) => orderView(state, order)),
  };
}
