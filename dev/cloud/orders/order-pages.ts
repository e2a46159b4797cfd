import type { OrderStatus, SalesChannel } from '../../../src/api/schema-enums';
import type { CloudContext } from '../context';
import { demand } from '../identity/access';
import { refusal } from '../refusal';
import { orderView } from './order-view';

interface AskedPage {
  locationId: string;
  status?: OrderStatus | null;
  channel?: SalesChannel | null;
  archived?: boolean | null;
  includeDiscarded?: boolean | null;
  customerId?: string | null;
  first: number;
  after?: string | null;
  updatedAfter?: string | null;
}

const PASSWORD_HOLDS_MS = 5 * 60 * 1000;

/** Orders by the date of their creation, or of their last change for a till that asks what it has missed. */
export function orderPage(asked: AskedPage, context: CloudContext) {
  const { locationId, status, channel, archived, customerId, first, after, updatedAfter } = asked;
  if (first < 1) throw refusal('BAD_REQUEST', undefined, { message: `A page of ${first} orders` });
  const showsDiscarded = status === 'discarded' || asked.includeDiscarded;
  if (showsDiscarded) demandPassword(context, locationId);

  const { state, nextInstant } = context;
  const date = updatedAfter ? 'updatedAt' : 'createdAt';
  const newestFirst = Boolean(archived || showsDiscarded || customerId);
  const comesLater = (one: string, other: string) => (newestFirst ? one < other : one > other);
  const known = status ? state.orders.where('status', status) : state.orders.where('locationId', locationId);
  // A place in the list rather than a count, so that orders which close between two pages move nothing.
  const orders = known
    .filter((order) => order.locationId === locationId && (!updatedAfter || order.updatedAt > updatedAfter))
    .filter((order) => !channel || order.channel === channel)
    .filter(
      (order) => !customerId || (order.customerId === customerId && (showsDiscarded || order.status !== 'discarded')),
    )
    .filter(({ archivedAt }) => archived == null || archived === Boolean(archivedAt))
    .map((order) => ({ order, cursor: `${order[date]} ${order.id}` }))
    .filter(({ cursor }) => !after || comesLater(cursor, after))
    .toSorted((a, b) => (comesLater(a.cursor, b.cursor) ? 1 : -1));
  const page = orders.slice(0, first);
  return {
    hasMore: orders.length > page.length,
    endCursor: page.at(-1)?.cursor ?? null,
    serverTime: nextInstant(),
    nodes: page.map(({ order }) => orderView(state, order)),
  };
}

/** Being signed in isn't enough: the tablet may lie on the counter. */
function demandPassword(context: CloudContext, locationId: string): void {
  demand(context, locationId, 'order.discardedRead');
  const { passwordGivenAt, clock } = context;
  if (passwordGivenAt === null || clock.now() - passwordGivenAt > PASSWORD_HOLDS_MS) throw refusal('REAUTH_REQUIRED');
}
