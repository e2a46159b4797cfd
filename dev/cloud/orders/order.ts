import type { OrderRule } from '../../../src/sync/refusals/order-rules';
import type { CloudContext } from '../context';
import { publishTable } from '../floor/table';
import { refusal } from '../refusal';
import { collectedOf } from './bill';
import { orderView } from './order-view';
import type { OrderRecord } from './records';

export interface OfOrder {
  orderId: string;
  locationId: string;
}

export interface OfLine {
  id: string;
  locationId: string;
}

/** A rule that the till has no answer to doesn't compile. */
export const refuseOrder = (rule: OrderRule, facts?: { currentStatus: string }) =>
  refusal('ORDERS_VALIDATION_ERROR', rule, facts);

export function orderAt({ state }: CloudContext, { orderId, locationId }: OfOrder): OrderRecord {
  const order = state.orders.get(orderId);
  if (order?.locationId !== locationId) throw refuseOrder('order_not_found');
  return order;
}

export function openOrderOf(context: CloudContext, of: OfOrder): OrderRecord {
  const order = orderAt(context, of);
  if (order.status !== 'open') throw refuseOrder('order_not_open', { currentStatus: order.status });
  return order;
}

export function requireNothingCollected(
  { state }: CloudContext,
  { id }: OrderRecord,
  rule: OrderRule = 'order_already_paid',
): void {
  if (collectedOf(state.payments.where('orderId', id)) > 0) throw refuseOrder(rule);
}

const tableHeldBy = (order: OrderRecord | undefined) => (order?.status === 'open' ? order.tableId : null);

/** Ends every change of an order or of anything on it: dates it and tells those who watch the order and its table. */
export function keepOrder(context: CloudContext, changed: OrderRecord): ReturnType<typeof orderView> {
  const { state, nextInstant, publish } = context;
  const before = tableHeldBy(state.orders.get(changed.id));
  const order = state.orders.put({ ...changed, updatedAt: nextInstant() });
  const view = orderView(state, order);
  publish('orderUpdated', order.locationId, view);
  const after = tableHeldBy(order);
  if (before !== after) publishTable(context, ...[before, after].filter((id) => id !== null));
  return view;
}
