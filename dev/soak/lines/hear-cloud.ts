import { graphqlExecutor } from '../../../src/api/execute-graphql';
import type { LocalDb } from '../../../src/store/local-db';
import type { SyncEngine } from '../../../src/sync/engine/sync-engine';
import { createOrderEventApplier, type OrderEventApplier } from '../../../src/sync/live/order-event-applier';
import { ORDER_EVENT_DEBOUNCE_MS } from '../../../src/sync/live/use-live-orders';
import { refreshFromServer } from '../../../src/sync/pull/manual-sync';
import { createPaymentsLookUp } from '../../../src/sync/pull/unknown-payments';
import { keepOrdersPulled } from '../../../src/sync/pull/use-open-orders-pull';
import { HOUSE } from '../people/menu';

const whenQuiet = (quietMs: number) => new Promise<void>((resolve) => void setTimeout(resolve, quietMs));

/** What an app does to know of the orders what the cloud knows, until it is stopped. */
export function hearCloud(db: LocalDb, engine: SyncEngine): { news: OrderEventApplier; stop(): void } {
  const payments = createPaymentsLookUp(graphqlExecutor, db, HOUSE);
  const news = createOrderEventApplier({
    db,
    locationId: HOUSE,
    debounceMs: ORDER_EVENT_DEBOUNCE_MS,
    syncTables: async () => {},
    pullEverything: () => void refreshFromServer(db, engine, HOUSE),
    lookForPayments: payments.look,
  });
  const stops = [
    engine.subscribe(payments.look),
    payments.stop,
    keepOrdersPulled(graphqlExecutor, db, engine, HOUSE, whenQuiet),
    news.dispose,
  ];
  return { news, stop: () => stops.forEach((stop) => stop()) };
}
