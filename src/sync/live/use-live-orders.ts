import { useEffect } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { syncFloorTables } from '../../store/catalogue/syncs/sync-floor-tables';
import type { LocalDb } from '../../store/local-db';
import type { SyncEngine } from '../engine/sync-engine';
import { refreshFromServer, type RefreshedEngine } from '../pull/manual-sync';
import { createPaymentsLookUp } from '../pull/unknown-payments';
import { createOrderEventApplier } from './order-event-applier';
import { subscribeOrderEvents } from './order-events';

export const ORDER_EVENT_DEBOUNCE_MS = 500;

type LiveEngine = RefreshedEngine & Pick<SyncEngine, 'subscribe'>;

/** Brings in what happens on the location's other devices as it happens, while the component is mounted. */
export function useLiveOrders(db: LocalDb, engine: LiveEngine, locationId: string): void {
  useEffect(() => keepOrdersLive(graphqlExecutor, db, engine, locationId), [db, engine, locationId]);
}

export function keepOrdersLive(
  executor: GraphqlExecutor,
  db: LocalDb,
  engine: LiveEngine,
  locationId: string,
): () => void {
  let isPulling = false;
  let isAskedAgain = false;

  async function syncTables(): Promise<void> {
    const result = await syncFloorTables(executor, db, locationId);
    if (result.status === 'failed') log.warn('sala: tavoli non aggiornati', result.message);
  }

  async function pullEverything(): Promise<void> {
    // The line was lost once more, and what is being read with it.
    isAskedAgain = isPulling;
    if (isPulling) return;
    isPulling = true;
    try {
      await Promise.all([refreshFromServer(db, engine, locationId, executor), syncTables()]);
    } finally {
      isPulling = false;
    }
    if (isAskedAgain) await pullEverything();
  }

  const payments = createPaymentsLookUp(executor, db, locationId);
  // Also orders that waited for the gestures made here, and were written when the last of those had left.
  const stopFollowing = engine.subscribe(payments.look);
  const applier = createOrderEventApplier({
    db,
    locationId,
    debounceMs: ORDER_EVENT_DEBOUNCE_MS,
    syncTables,
    pullEverything,
    lookForPayments: payments.look,
  });
  const stop = subscribeOrderEvents(locationId, applier.push);
  return () => {
    stop();
    stopFollowing();
    payments.stop();
    applier.dispose();
  };
}
