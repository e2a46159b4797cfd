import type { LocalDb } from '../../store/local-db';
import { readOrder } from '../../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import type { OrderSnapshot, OrderSnapshotItem } from './order-snapshot';

/** The order as this till holds it, for its handhelds and as the last state that the cloud agreed with. */
export function localOrderSnapshot(db: LocalDb, orderId: string, askedAt: string): OrderSnapshot | null {
  const order = readOrder(db, orderId);
  if (order === null) return null;
  const { people: _people, serverUpdatedAt: _serverUpdatedAt, localUpdatedAt, ...facts } = order;
  return {
    ...facts,
    paidCents: order.paidCents ?? 0,
    updatedAt: localUpdatedAt,
    askedAt,
    // They decide who sends the order to the kitchen, which is this till's business alone.
    origin: null,
    kitchenReleaseAt: null,
    items: readItems(db, orderId).map(toSnapshotItem),
  };
}

function toSnapshotItem(line: WorkOrderItem): OrderSnapshotItem {
  const { orderId: _orderId, parentId, vatRateBasisPoints, sortIndex, ...facts } = line;
  return {
    ...facts,
    parentOrderItemId: parentId,
    vatRatePercent: vatRateBasisPoints / 100,
    sortOrder: sortIndex,
  };
}
