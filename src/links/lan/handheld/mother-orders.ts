import { log } from '../../../platform/log';
import { DiskError } from '../../../store/db/disk-error';
import type { LocalDb } from '../../../store/local-db';
import { OPEN_ORDER_STATUS, readOpenOrders } from '../../../store/orders/work-order';
import { houseInstant } from '../../../store/server-clock';
import { applyOrderSnapshot } from '../../../sync/snapshots/apply-order-snapshots';
import { closeOrdersAbsent } from '../../../sync/snapshots/close-orders-absent';
import type { OrderSnapshot } from '../../../sync/snapshots/order-snapshot';
import { readServerSnapshot } from '../../../sync/snapshots/server-snapshots';
import { followMotherOn } from '../../../sync/snapshots/taken-by-mother';
import { withDishesOf } from '../../../sync/snapshots/with-dishes-of';
import type { MessageOf } from '../wire/lan-message';

const FROM_MOTHER = { source: 'mother' } as const;

/** Takes the orders as the mother till has them. Answers those that are as she says now. */
export function takeMotherOrders(
  db: LocalDb,
  locationId: string,
  { snapshots, complete }: Omit<MessageOf<'orders'>, 'type'>,
): string[] {
  const taken = snapshots.filter((snapshot) => take(db, snapshot)).map(({ id }) => id);
  if (!complete) return taken;
  const listed = new Set(snapshots.map(({ id }) => id));
  return [...taken, ...closeOrdersAbsent(db, locationId, listed, houseInstant(), FROM_MOTHER)];
}

function take(db: LocalDb, snapshot: OrderSnapshot): boolean {
  try {
    const seen = readServerSnapshot(db, snapshot.id);
    if (seen && hasEndedSince(seen, snapshot)) return false;
    // She reads only later what this handheld told the cloud while she was out of reach. Until then her word would take
    // dishes from the screen, or say that the kitchen has yet to hear of them, and they would be sent twice.
    const isTaken = applyOrderSnapshot(db, withDishesOf(snapshot, seen?.items ?? []), FROM_MOTHER);
    if (isTaken) followMotherOn(db, snapshot);
    return isTaken;
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.error('lan: ordini della cassa madre non applicati', snapshot.id, error);
    return false;
  }
}

/** The bill was closed from here, say, and she has yet to hear of it: its guests have left. */
const hasEndedSince = (seen: OrderSnapshot, told: OrderSnapshot): boolean =>
  told.status === OPEN_ORDER_STATUS && seen.status !== OPEN_ORDER_STATUS && seen.updatedAt > told.updatedAt;

/** Open here by the cloud's word, while the mother till has nothing at the table. Only the cloud knows how they ended. */
export const openByCloudAlone = (db: LocalDb, locationId: string, listed: ReadonlySet<string>): string[] =>
  readOpenOrders(db, locationId)
    .filter(({ id, serverUpdatedAt }) => !listed.has(id) && serverUpdatedAt !== null)
    .map(({ id }) => id);
