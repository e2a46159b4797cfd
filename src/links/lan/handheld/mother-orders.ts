import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import { readOpenOrders, readOrder } from '../../../store/orders/work-order';
import { tillNow } from '../../../store/till-time';
import { hasConfirmedSince } from '../../../sync/outbox/queue/outbox-queries';
import { applyOrderSnapshot } from '../../../sync/snapshots/apply-order-snapshots';
import { closeOrdersAbsent } from '../../../sync/snapshots/close-orders-absent';
import type { OrderSnapshot } from '../../../sync/snapshots/order-snapshot';
import type { MessageOf } from '../wire/lan-message';

const FROM_MOTHER = { source: 'mother' } as const;
/** By then she has heard from the cloud what this handheld told it. */
const NEWS_REACHES_MOTHER_MS = 10_000;

/** Takes the orders as the mother till has them. Answers those that are as she says now. */
export function takeMotherOrders(
  db: LocalDb,
  locationId: string,
  { snapshots, complete }: MessageOf<'orders'>,
): string[] {
  const taken = snapshots.filter((snapshot) => take(db, snapshot)).map(({ id }) => id);
  if (!complete) return taken;
  const listed = new Set(snapshots.map(({ id }) => id));
  return [...taken, ...closeOrdersAbsent(db, locationId, listed, new Date().toISOString(), FROM_MOTHER)];
}

/** What the waiter has just sent through the cloud would go from the screen until she has read it, and be ordered twice. */
function isBehindCloud(db: LocalDb, { id, updatedAt }: OrderSnapshot): boolean {
  const told = readOrder(db, id)?.serverUpdatedAt;
  if (told == null || told <= updatedAt) return false;
  const now = tillNow(db);
  const since = new Date(now - NEWS_REACHES_MOTHER_MS).toISOString();
  return hasConfirmedSince(db, id, since, new Date(now).toISOString());
}

function take(db: LocalDb, snapshot: OrderSnapshot): boolean {
  try {
    if (isBehindCloud(db, snapshot)) return false;
    return applyOrderSnapshot(db, snapshot, FROM_MOTHER);
  } catch (error) {
    log.error('lan: ordini della cassa madre non applicati', snapshot.id, error);
    return false;
  }
}

/** Open here by the cloud's word, while the mother till has nothing at the table. Only the cloud knows how they ended. */
export const openByCloudAlone = (db: LocalDb, locationId: string, listed: ReadonlySet<string>): string[] =>
  readOpenOrders(db, locationId)
    .filter(({ id, serverUpdatedAt }) => !listed.has(id) && serverUpdatedAt !== null)
    .map(({ id }) => id);
