import { readCustomersByTextNeedle } from '../../catalogue/readers/customers';
import type { LocalDb } from '../../local-db';
import { customerSearchText } from '../customer-label';
import { CUSTOMERS } from '../customers';
import type { CustomerRecord } from '../records';
import { sortedByLabel } from './sorted-by-label';

/** A shorter text finds half of all customers: the screens list them all instead. */
export const CUSTOMER_SEARCH_MIN_QUERY_LENGTH = 2;
export const CUSTOMER_SEARCH_DEBOUNCE_MS = 250;
export const CUSTOMER_LIST_CAP = 60;
/** One more than is shown, to know that there are more. */
export const CANDIDATES = CUSTOMER_LIST_CAP + 1;

export interface CustomerSearchView<Row> {
  rows: readonly Row[];
  /** The text is too short to search for. */
  needsQuery: boolean;
  /** How many more were found, at least. */
  truncatedCount: number;
}

export const NEEDS_QUERY: CustomerSearchView<never> = { rows: [], needsQuery: true, truncatedCount: 0 };

export const capped = <Row>(rows: readonly Row[], truncatedBefore = 0): CustomerSearchView<Row> => ({
  rows: rows.slice(0, CUSTOMER_LIST_CAP),
  needsQuery: false,
  truncatedCount: truncatedBefore + Math.max(0, rows.length - CUSTOMER_LIST_CAP),
});

export function customerListView(db: LocalDb, locationId: string, query: string): CustomerSearchView<CustomerRecord> {
  const needle = query.trim().toLowerCase();
  if (needle.length < CUSTOMER_SEARCH_MIN_QUERY_LENGTH) return NEEDS_QUERY;
  const found = readCustomersByTextNeedle(db, locationId, needle, CANDIDATES);
  const matches = (customer: CustomerRecord) => customerSearchText(customer).includes(needle);
  return capped(sortedByLabel(CUSTOMERS.readMatching(db, locationId, found, matches)));
}
