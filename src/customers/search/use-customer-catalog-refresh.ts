import { useEffect } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { log } from '../../platform/log';
import { steadyNow } from '../../platform/steady-clock';
import { refreshCustomersIfStale } from '../../store/catalogue/syncs/sync-customers';
import { pruneSyncedCustomers } from '../../store/customers/catalogue-copies';
import type { LocalDb } from '../../store/local-db';
import { useTill } from '../../ui/navigation/till';

/** Brings the location's customers up to date for whoever looks for one. */
export function useCustomerCatalogRefresh(): void {
  const { db, locationId } = useTill();
  useEffect(() => void refreshCustomers(db, locationId), [db, locationId]);
}

async function refreshCustomers(db: LocalDb, locationId: string): Promise<void> {
  try {
    const { status } = await refreshCustomersIfStale(graphqlExecutor, db, locationId);
    if (status === 'applied') {
      const startedMs = steadyNow();
      const pruned = pruneSyncedCustomers(db, locationId);
      log.info('clienti: righe locali ripescate', `${pruned} in ${Math.round(steadyNow() - startedMs)} ms`);
    } else if (status !== 'fresh') {
      log.info('clienti: elenco non aggiornato dal server', status);
    }
  } catch (error) {
    log.error('clienti: elenco non aggiornato dal server', error);
  }
}
