import { useEffect, useState } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { log } from '../../platform/log';
import { steadyNow } from '../../platform/steady-clock';
import { refreshCustomersIfStale } from '../../store/catalogue/syncs/sync-customers';
import { pruneSyncedCustomers } from '../../store/customers/catalogue-copies';
import type { LocalDb } from '../../store/local-db';
import { useTill } from '../../ui/navigation/till';

/** Brings the location's customers up to date for whoever looks for one. Answers whether the cloud is being asked. */
export function useCustomerCatalogRefresh(): boolean {
  const { db, locationId } = useTill();
  const [isAsking, setAsking] = useState(true);
  useEffect(() => void refreshCustomers(db, locationId).then(() => setAsking(false)), [db, locationId]);
  return isAsking;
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
