import type { CloudContext } from '../context';
import { dayAt } from '../documents/invoice';
import { collectedOf, sumOf } from './bill';

interface Asked {
  locationId: string;
  customerId: string;
  from: string;
}

export function customerOrderStats({ locationId, customerId, from }: Asked, context: CloudContext) {
  const { orders, payments } = context.state;
  const since = orders
    .where('locationId', locationId)
    .filter((order) => order.customerId === customerId && order.status !== 'discarded' && order.status !== 'canceled')
    .filter(({ createdAt }) => dayAt(context, locationId, createdAt) >= from);
  return {
    collectedCents: sumOf(since.map(({ id }) => collectedOf(payments.where('orderId', id)))),
    lastOrderAt:
      since
        .map(({ createdAt }) => createdAt)
        .toSorted()
        .at(-1) ?? null,
  };
}
