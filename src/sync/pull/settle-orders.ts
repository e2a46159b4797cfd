import type { GraphqlExecutor } from '../../api/graphql-executor';
import type { LocalDb } from '../../store/local-db';
import { tillNow } from '../../store/till-time';
import { ordersSettledSince } from '../outbox/queue/outbox-queries';
import { applyHeldSnapshot } from '../snapshots/held-snapshots';
import { pullOrder, type PulledOrders } from './pull-orders';

/** An order whose last gesture was given up right before the app ended still shows it: a weekend may lie in between. */
const WEEKEND_MS = 3 * 24 * 3_600_000;
/** Somebody may have set the device's clock forward since, by more than that. */
const LAST_GESTURES = 2000;

/** From when on what was settled before the app started is looked at once more. */
export function settledBeforeStart(db: LocalDb): string {
  const beforeWeekend = new Date(tillNow(db) - WEEKEND_MS).toISOString();
  const [last] = db.all<{ since: string | null }>(
    `SELECT MIN(updated_at) AS since FROM (SELECT updated_at FROM outbox_command ORDER BY seq DESC LIMIT ${LAST_GESTURES})`,
  );
  const since = last?.since ?? beforeWeekend;
  return since < beforeWeekend ? since : beforeWeekend;
}

/**
 * Brings the orders whose gestures were settled since the instant to where the cloud has them. One that lost a gesture on
 * the way is read anew: it still shows the gesture, and what the cloud told of it may be from before it ended elsewhere.
 */
export async function settleOrdersSince(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  since: string,
): Promise<PulledOrders> {
  const result: PulledOrders = { applied: [], skipped: [], closed: [] };
  for (const { orderId, discarded } of ordersSettledSince(db, since)) {
    const outcome = discarded ? await pullOrder(executor, db, locationId, orderId) : applyHeldSnapshot(db, orderId);
    if (!outcome) continue;
    result.applied.push(...outcome.applied);
    result.skipped.push(...outcome.skipped);
  }
  return result;
}

/** Whether the cloud will never hear of something that was done here and settled since the instant. */
export const hasGivenUpSince = (db: LocalDb, since: string): boolean =>
  db.all(`SELECT 1 FROM outbox_command WHERE state = 'discarded' AND updated_at >= ? LIMIT 1`, [since]).length > 0;
