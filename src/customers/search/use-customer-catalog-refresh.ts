import { useEffect, useState } from 'react';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { steadyNow } from '../../platform/steady-clock';
import { refreshCustomersIfStale } from '../../store/catalogue/syncs/sync-customers';
import { pruneSyncedCustomers } from '../../store/customers/catalogue-copies';
import type { LocalDb } from '../../store/local-db';

/** Brings the location's customers up to date, and counts the downloads that were applied while the caller was shown. */
export function useCustomerCatalogRefresh(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  enabled: boolean,
): number {
  const [tick, count] = useState(0);
  useEffect(() => {
    if (!enabled) return;
    let isShown = true;
    const refresh = async () => {
      if ((await refreshCustomers(executor, db, locationId)) && isShown) count((before) => before + 1);
    };
    void refresh();
    return () => {
      isShown = false;
    };
  }, [executor, db, locationId, enabled]);
  return tick;
}

/** Whether the till has another list now. */
async function refreshCustomers(executor: GraphqlExecutor, db: LocalDb, locationId: string): Promise<boolean> {
  try {
    const { status } = await refreshCustomersIfStale(executor, db, locationId);
    if (status === 'applied') {
      const startedMs = steadyNow();
      const pruned = pruneSyncedCustomers(db, locationId);
      log.info('clienti: righe locali ripescate', `${pruned} in ${Math.round(steadyNow() - startedMs)} ms`);
    } else if (status !== 'fresh') {
      log.info('clienti: elenco non aggiornato dal server', status);
    }
    return status === 'applied';
  } catch (error) {
    log.error('clienti: elenco non aggiornato dal server', error);
    return false;
  }
}
