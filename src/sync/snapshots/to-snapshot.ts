import type { ServerModifier, ServerOrder } from '../../api/operations/orders/orders';
import type { OrderSnapshot, OrderSnapshotItem } from './order-snapshot';
import { readableItems } from './readable-order';

/** `askedAt` is when the cloud was asked, not when it answered: what was done here in between may be missing. */
export function toSnapshot(order: ServerOrder, askedAt: string): OrderSnapshot {
  const { totalCents: _totalCents, items, ...facts } = order;
  const lines = items.flatMap(({ modifiers, ...line }) => [line, ...modifiers].map(toSnapshotItem));
  return {
    ...facts,
    askedAt,
    items: readableItems(order, lines),
  };
}

function toSnapshotItem({ orderId: _orderId, vatRate, ...line }: ServerModifier): OrderSnapshotItem {
  return { ...line, vatRatePercent: vatRate };
}
