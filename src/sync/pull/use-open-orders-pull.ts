import { useEffect } from 'react';
import { SalesChannel } from '../../api/schema-enums';
import { graphqlExecutor } from '../../api/execute-graphql';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { subscribeToForeground } from '../../platform/foreground/subscribe-to-foreground';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { readOpenOrders } from '../../store/orders/work-order';
import { tillNow } from '../../store/till-time';
import { closeIfPaidAhead } from '../gestures/order/settled-order';
import { isFieldLane } from '../outbox/lanes';
import { hasSendable, nextSendable } from '../outbox/queue/next-sendable';
import { tellAllInHerPlace } from '../send/handheld/in-her-place';
import { startOpenOrdersPull, type PullEngine } from './open-orders-pull';
import { pullOpenOrders, pullOrdersChangedSince } from './pull-orders';
import { pullOpenOrderPayments } from './pull-payments';
import { hasGivenUpSince, settledBeforeStart, settleOrdersSince } from './settle-orders';

export const SYNC_QUIET_MS = 2000;
export const SYNC_MAX_WAIT_MS = 30_000;

/** Resolves when nobody has touched the till for a while, or when that has taken too long. */
export type WhenQuiet = (quietMs: number, maxWaitMs: number) => Promise<void>;

/** Keeps the location's orders as the cloud has them while the component is mounted and knows all it is about. */
export function useOpenOrdersPull(
  db: LocalDb | null,
  engine: (PullEngine & { kick(): void }) | null,
  locationId: string | null,
  whenQuiet: WhenQuiet,
): void {
  useEffect(() => {
    if (db && engine && locationId !== null)
      return keepOrdersPulled(graphqlExecutor, db, engine, locationId, whenQuiet);
  }, [db, engine, locationId, whenQuiet]);
}

export function keepOrdersPulled(
  executor: GraphqlExecutor,
  db: LocalDb,
  engine: PullEngine & { kick(): void },
  locationId: string,
  whenQuiet: WhenQuiet,
): () => void {
  return startOpenOrdersPull({
    engine,
    pull: () => withTheRest(pullOpenOrders(executor, db, locationId)),
    pullChanged: (since) => withTheRest(pullOrdersChangedSince(executor, db, locationId, since)),
    settledBeforeStart: () => settledBeforeStart(db),
    pullSettled: (since) => settleOrdersSince(executor, db, locationId, since),
    whenQuiet: () => whenQuiet(SYNC_QUIET_MS, SYNC_MAX_WAIT_MS),
    onForeground: subscribeToForeground,
    hasSendableWork: () => nextSendable(db).some(({ orderId }) => !isFieldLane(orderId)),
    hasGivenUpSince: (since) => hasGivenUpSince(db, since),
    now: () => tillNow(db),
  });

  async function withTheRest<Result>(pull: Promise<Result>): Promise<Result> {
    const result = await pull;
    if (tellAllInHerPlace(db, locationId) > 0) engine.kick();
    try {
      await pullOpenOrderPayments(executor, db, locationId);
      for (const { id, channel } of readOpenOrders(db, locationId)) {
        if (channel === SalesChannel.DineIn) continue;
        closeIfPaidAhead(db, id);
        if (hasSendable(db, id)) engine.kick();
      }
    } catch (error) {
      log.warn('sync: incassi degli ordini aperti non letti', error);
    }
    return result;
  }
}
