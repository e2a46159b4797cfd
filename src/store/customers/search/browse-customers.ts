import { readCatalogAs } from '../../catalogue/catalogue-store';
import type { LocalDb } from '../../local-db';
import { CUSTOMERS } from '../customers';
import type { CustomerRecord } from '../records';
import { sortedByLabel } from './sorted-by-label';

export const CUSTOMER_BROWSE_PAGE = 50;

export interface CustomerBrowsePage {
  rows: readonly CustomerRecord[];
  /** All customers of the location. */
  total: number;
  hasMore: boolean;
}

export function customerBrowseView(db: LocalDb, locationId: string, pageSize: number): CustomerBrowsePage {
  const own = CUSTOMERS.readOwn(db, locationId);
  const ownIds = new Set(own.map(({ id }) => id));
  const known = readCatalogAs(db, 'customer', locationId, 'by label', sortedByLabel).filter(
    ({ id }) => !ownIds.has(id),
  );
  const first = CUSTOMERS.merge(locationId, known.slice(0, pageSize), []);
  const total = known.length + own.length;
  return { rows: sortedByLabel([...first, ...own]).slice(0, pageSize), total, hasMore: total > pageSize };
}
