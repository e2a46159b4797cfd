import { useMemo } from 'react';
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
import { useDebouncedValue } from '../../ui/remote/use-debounced-value';

export interface FoundCustomers extends CustomerSearchView<CustomerRecord> {
  /** What was searched for. */
  query: string;
}

export interface CustomerSearchOptions {
  /** Off, nothing is read. */
  active: boolean;
  /** Grows when other customers are stored. */
  tick: number;
  /** Looks through the names and numbers of their contacts too. */
  withContacts?: boolean;
}

export const isSearchText = (text: string): boolean => text.trim().length >= CUSTOMER_SEARCH_MIN_QUERY_LENGTH;

/** The customers found for a text, once the typing has paused. */
export function useCustomerSearch(
  db: LocalDb,
  locationId: string,
  text: string,
  { active, tick, withContacts = false }: CustomerSearchOptions,
): FoundCustomers {
  const query = useDebouncedValue(text, CUSTOMER_SEARCH_DEBOUNCE_MS).trim();
  return useMemo(
    () => ({ query, ...(active ? search(db, locationId, query, withContacts) : NEEDS_QUERY) }),
    // oxlint-disable-next-line react/exhaustive-deps -- the tick tells that other customers are stored now
    [db, locationId, query, active, tick, withContacts],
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
