import type { SalesChannel } from '../../../src/api/schema-enums';
import { businessDayOf } from '../../../src/domain/time/business-day';
import type { CloudContext } from '../context';
import { openOrderAt } from '../floor/open-order';
import { liveTableAt } from '../floor/table';
import { timeZoneAt } from './house-time';
import { setPeople } from './lines/covers';
import { keepOrder, openOrderOf, orderAt, refuseOrder, requireNothingCollected, type OfOrder } from './order';
import { orderView } from './order-view';
import type { OrderRecord } from './records';
import { WITHOUT_GUEST } from './without-guest';

interface CreateOrder {
  id: string;
  locationId: string;
  channel: SalesChannel;
  people: number;
  tableId?: string | null;
  note?: string | null;
}

export function createOrder(input: CreateOrder, context: CloudContext): ReturnType<typeof orderView> {
  const { id, locationId, channel, tableId = null, note = null } = input;
  const { state, nextInstant } = context;
  if (state.orders.get(id)) throw refuseOrder('order_id_taken');
  // Two tills that couldn't hear each other have seated the same table: the order that came first takes the other in.
  const seated = tableId && openOrderAt(state, liveTableAt(context, locationId, tableId).id);
  if (seated) return orderView(state, seated);

  const createdAt = nextInstant();
  const order: OrderRecord = {
    ...WITHOUT_GUEST,
    id,
    locationId,
    tableId,
    channel,
    origin: 'staff',
    status: 'open',
    displayNumber: nextNumber(context, locationId),
    people: 0,
    note,
    createdAt,
    updatedAt: createdAt,
  };
  return keepOrder(context, { ...order, ...setPeople(context, order, input) });
}

/** The orders of a day are called by their numbers, from 1. */
function nextNumber({ state, clock }: CloudContext, locationId: string): string {
  const day = businessDayOf(clock.now(), timeZoneAt(state, locationId));
  const id = `${locationId} ${day}`;
  const count = (state.orderCounts.get(id)?.count ?? 0) + 1;
  state.orderCounts.put({ id, count });
  return String(count);
}

/** Closing and cancelling are also done by tills that are offline, and may arrive when the order has long ended. */
function unendedOrder(context: CloudContext, of: OfOrder): OrderRecord {
  const order = orderAt(context, of);
  if (order.status !== 'open') throw refuseOrder('order_reconcile_conflict', { currentStatus: order.status });
  return order;
}

export const closeOrder = (of: OfOrder, context: CloudContext) =>
  keepOrder(context, { ...unendedOrder(context, of), status: 'closed' });

export function cancelOrder(of: OfOrder, context: CloudContext) {
  const order = unendedOrder(context, of);
  requireNothingCollected(context, order);
  return keepOrder(context, { ...order, status: 'canceled' });
}

/** What the till lists may have been canceled there alone; the cloud archives what it knows to be canceled. */
export function archiveCanceledOrders(
  { locationId, orderIds }: { locationId: string; orderIds: readonly string[] },
  { state, nextInstant }: CloudContext,
): boolean {
  const canceled = orderIds
    .map((id) => state.orders.get(id))
    .filter((order) => order?.locationId === locationId && order.status === 'canceled' && !order.archivedAt);
  for (const order of canceled) state.orders.put({ ...order!, archivedAt: nextInstant() });
  return canceled.length > 0;
}

export function discardOrder(of: OfOrder, context: CloudContext) {
  const order = openOrderOf(context, of);
  requireNothingCollected(context, order);
  return keepOrder(context, { ...order, status: 'discarded' });
}
