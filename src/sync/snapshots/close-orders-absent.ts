import { OrderStatus } from '../../api/schema-enums';
import type { LocalDb } from '../../store/local-db';
import { readOpenOrders, upsertOrder, type WorkOrder } from '../../store/orders/work-order';
import { houseInstant } from '../../store/server-clock';
import { hasUnsettledCommands } from '../outbox/queue/outbox-queries';
import type { SnapshotSource } from './apply-order-snapshots';

interface AbsenceOptions {
  source?: SnapshotSource;
}

/**
 * The open orders that a complete list of them no longer has. `cutoff` is when the list was begun: an order that the cloud
 * has touched since may only have come too late for it.
 */
export function openOrdersAbsent(
  db: LocalDb,
  locationId: string,
  listed: ReadonlySet<string>,
  cutoff: string,
  { source = 'server' }: AbsenceOptions = {},
): WorkOrder[] {
  // The mother answers for the orders that only she has told of, the cloud for those that it has seen.
  const isAnsweredFor = ({ serverUpdatedAt }: WorkOrder) =>
    source === 'mother' ? serverUpdatedAt === null : serverUpdatedAt !== null && serverUpdatedAt < cutoff;
  return readOpenOrders(db, locationId).filter(
    (order) => !listed.has(order.id) && isAnsweredFor(order) && !hasUnsettledCommands(db, order.id),
  );
}

/** Closes them, and answers which they were. */
export function closeOrdersAbsent(
  db: LocalDb,
  locationId: string,
  listed: ReadonlySet<string>,
  cutoff: string,
  options?: AbsenceOptions,
): string[] {
  const localUpdatedAt = houseInstant();
  const gone = openOrdersAbsent(db, locationId, listed, cutoff, options);
  for (const order of gone) upsertOrder(db, { ...order, status: OrderStatus.Closed, localUpdatedAt });
  return gone.map(({ id }) => id);
}
