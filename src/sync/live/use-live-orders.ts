import { useEffect } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { bumpCatalogVersion } from '../../store/catalogue/catalogue-version';
import { syncFloorTables } from '../../store/catalogue/syncs/sync-floor-tables';
import type { LocalDb } from '../../store/local-db';
import { refreshFromServer, type RefreshedEngine } from '../pull/manual-sync';
import { createOrderEventApplier } from './order-event-applier';
import { subscribeOrderEvents } from './order-events';

export const ORDER_EVENT_DEBOUNCE_MS = 500;

/** Brings in what happens on the location's other devices as it happens, while the component is mounted. */
export function useLiveOrders(db: LocalDb, engine: RefreshedEngine, locationId: string): void {
  useEffect(() => keepOrdersLive(graphqlExecutor, db, engine, locationId), [db, engine, locationId]);
}

export function keepOrdersLive(
  executor: GraphqlExecutor,
  db: LocalDb,
  engine: RefreshedEngine,
  locationId: string,
): () => void {
  let isPulling = false;

  async function syncTables(): Promise<void> {
    const result = await syncFloorTables(executor, db, locationId);
    if (result.status === 'applied') bumpCatalogVersion();
    if (result.status === 'failed') log.warn('sala: tavoli non aggiornati', result.message);
  }

  async function pullEverything(): Promise<void> {
    if (isPulling) return;
    isPulling = true;
    try {
      await Promise.all([refreshFromServer(db, engine, locationId, executor), syncTables()]);
    } finally {
      isPulling = false;
    }
  }

  const applier = createOrderEventApplier({
    db,
    locationId,
    debounceMs: ORDER_EVENT_DEBOUNCE_MS,
    syncTables,
    pullEverything,
  });
  const stop = subscribeOrderEvents(locationId, applier.push);
  return () => {
    stop();
    applier.dispose();
  };
}
