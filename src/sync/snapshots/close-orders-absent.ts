import { OrderStatus } from '../../api/schema-enums';
import type { LocalDb } from '../../store/local-db';
import { readOpenOrders, upsertOrder, type WorkOrder } from '../../store/orders/work-order';
import { hasUnsettledCommands } from '../outbox/queue/outbox-queries';
import type { SnapshotSource } from './apply-order-snapshots';

/**
 * Closes the open orders that a complete list of them no longer has, and answers which. `cutoff` is when the list was
 * begun: an order that the cloud has touched since may only have come too late for it.
 */
export function closeOrdersAbsent(
  db: LocalDb,
  locationId: string,
  listed: ReadonlySet<string>,
  cutoff: string,
  { source = 'server' }: { source?: SnapshotSource } = {},
): string[] {
  const localUpdatedAt = new Date().toISOString();
  // The mother answers for the orders that only she has told of, the cloud for those that it has seen.
  const isAnsweredFor = ({ serverUpdatedAt }: WorkOrder) =>
    source === 'mother' ? serverUpdatedAt === null : serverUpdatedAt !== null && serverUpdatedAt < cutoff;
  const gone = readOpenOrders(db, locationId).filter(
    (order) => !listed.has(order.id) && isAnsweredFor(order) && !hasUnsettledCommands(db, order.id),
  );
  for (const order of gone) upsertOrder(db, { ...order, status: OrderStatus.Closed, localUpdatedAt });
  return gone.map(({ id }) => id);
}
