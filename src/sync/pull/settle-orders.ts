import type { GraphqlExecutor } from '../../api/graphql-executor';
import type { LocalDb } from '../../store/local-db';
import { ordersSettledSince } from '../outbox/queue/outbox-queries';
import { applyHeldSnapshot } from '../snapshots/held-snapshots';
import { pullOrder, type PulledOrders } from './pull-orders';

/**
 * Brings the orders whose gestures were settled since the instant to where the cloud has them. One that lost a gesture
 * on the way still shows it, so the cloud is asked for the order unless it has just told of it.
 */
export async function settleOrdersSince(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  since: string,
): Promise<PulledOrders> {
  const result: PulledOrders = { applied: [], skipped: [], closed: [] };
  for (const { orderId, discarded } of ordersSettledSince(db, since)) {
    let outcome = applyHeldSnapshot(db, orderId);
    if (discarded && !outcome?.applied.length) outcome = await pullOrder(executor, db, locationId, orderId);
    if (!outcome) continue;
    result.applied.push(...outcome.applied);
    result.skipped.push(...outcome.skipped);
  }
  return result;
}

/** Whether the cloud will never hear of something that was done here and settled since the instant. */
export const hasGivenUpSince = (db: LocalDb, since: string): boolean =>
  db.all(`SELECT 1 FROM outbox_command WHERE state = 'discarded' AND updated_at >= ? LIMIT 1`, [since]).length > 0;
