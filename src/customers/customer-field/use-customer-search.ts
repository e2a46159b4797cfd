import { useEffect, useMemo, useState } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { log } from '../../platform/log';
import { refreshCustomersIfStale } from '../../store/catalogue/syncs/sync-customers';
import { pruneSyncedCustomers } from '../../store/customers/catalogue-copies';
import type { CustomerRecord } from '../../store/customers/records';
import { customerListViewWithContacts } from '../../store/customers/search/contact-search';
import {
  CUSTOMER_SEARCH_DEBOUNCE_MS,
  customerListView,
  type CustomerSearchView,
} from '../../store/customers/search/customer-search';
import type { LocalDb } from '../../store/local-db';

export interface FoundCustomers extends CustomerSearchView<CustomerRecord> {
  /** What was searched for. */
  query: string;
}

/** The customers found for a text, once the typing has paused. The till's list is brought up to date meanwhile. */
export function useCustomerSearch(
  db: LocalDb,
  locationId: string,
  text: string,
  { withContacts, refreshKey }: { withContacts: boolean; refreshKey: number },
): FoundCustomers {
  const [query, setQuery] = useState(text);
  useEffect(() => {
    const pause = setTimeout(() => setQuery(text), CUSTOMER_SEARCH_DEBOUNCE_MS);
    return () => clearTimeout(pause);
  }, [text]);
  const downloads = useFreshCustomers(db, locationId);
  const search = withContacts ? customerListViewWithContacts : customerListView;
  return useMemo(
    () => ({ query: query.trim(), ...search(db, locationId, query) }),
    // oxlint-disable-next-line react/exhaustive-deps -- the two counters tell that other customers are stored now
    [search, db, locationId, query, refreshKey, downloads],
  );
}

/** Counts the downloads that have changed what the till knows. */
function useFreshCustomers(db: LocalDb, locationId: string): number {
  const [downloads, count] = useState(0);
  useEffect(() => {
    let isShown = true;
    const refresh = async () => {
      const { status } = await refreshCustomersIfStale(graphqlExecutor, db, locationId);
      if (status !== 'applied') return;
      pruneSyncedCustomers(db, locationId);
      if (isShown) count((before) => before + 1);
    };
    refresh().catch((error) => log.error('clienti: elenco non aggiornato dal server', error));
    return () => {
      isShown = false;
    };
  }, [db, locationId]);
  return downloads;
}
