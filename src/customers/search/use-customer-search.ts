import { log } from '../../platform/log';
import { steadyNow } from '../../platform/steady-clock';
import type { CustomerRecord } from '../../store/customers/records';
import { customerListViewWithContacts } from '../../store/customers/search/contact-search';
import {
  CUSTOMER_SEARCH_DEBOUNCE_MS,
  CUSTOMER_SEARCH_MIN_QUERY_LENGTH,
  customerListView,
  NEEDS_QUERY,
  type CustomerSearchView,
} from '../../store/customers/search/customer-search';
import type { LocalDb } from '../../store/local-db';
import { useTill } from '../../ui/navigation/till';
import { useDebouncedValue } from '../../ui/remote/use-debounced-value';
import { useStored } from '../../ui/use-stored';

export interface FoundCustomers extends CustomerSearchView<CustomerRecord> {
  /** What was searched for. */
  query: string;
}

/** Looking through twenty thousand of them takes a moment. */
export const CUSTOMERS_EVERY_MS = 500;

export const isSearchText = (text: string): boolean => text.trim().length >= CUSTOMER_SEARCH_MIN_QUERY_LENGTH;

/** The customers found for a text, once the typing has paused. `withContacts` looks through their contacts, too. */
export function useCustomerSearch(text: string, withContacts: boolean): FoundCustomers {
  const { locationId } = useTill();
  const query = useDebouncedValue(text, CUSTOMER_SEARCH_DEBOUNCE_MS).trim();
  const isWanted = isSearchText(text);
  return useStored(
    (db) => ({ query, ...(isWanted ? search(db, locationId, query, withContacts) : NEEDS_QUERY) }),
    [locationId, query, isWanted, withContacts],
    { everyMs: CUSTOMERS_EVERY_MS },
  );
}

function search(db: LocalDb, locationId: string, query: string, withContacts: boolean) {
  const startedMs = steadyNow();
  const found = (withContacts ? customerListViewWithContacts : customerListView)(db, locationId, query);
  if (!found.needsQuery) {
    const took = `${found.rows.length} righe in ${Math.round(steadyNow() - startedMs)} ms`;
    log.info('clienti: ricerca', `${query.length} caratteri, ${took}`);
  }
  return found;
}
