import { catalogueRead } from '../../catalogue/catalogue-memo';
import type { CatalogCustomer } from '../../catalogue/records';
import type { LocalDb } from '../../local-db';
import { CUSTOMERS } from '../customers';
import type { CustomerRecord } from '../records';
import { sortedByLabel } from './sorted-by-label';

export const CUSTOMER_BROWSE_PAGE = 50;

export interface CustomerBrowsePage {
  rows: readonly CustomerRecord[];
  hasMore: boolean;
}

export function customerBrowseView(db: LocalDb, locationId: string, pageSize: number): CustomerBrowsePage {
  const own = CUSTOMERS.readOwn(db, locationId);
  const ownIds = new Set(own.map(({ id }) => id));
  // Enough of them, also when all that were edited here come first; and one more, to know that there are more.
  const known = readFirstByLabel(db, locationId, pageSize + own.length + 1).filter(({ id }) => !ownIds.has(id));
  const rows = sortedByLabel([...CUSTOMERS.merge(locationId, known, []), ...own]);
  return { rows: rows.slice(0, pageSize), hasMore: rows.length > pageSize };
}

const said = (...names: string[]) =>
  `NULLIF(TRIM(${names.map((name) => `IFNULL(payload ->> '${name}', '')`).join(` || ' ' || `)}), '')`;
const LABEL = `LOWER(COALESCE(${said('companyName')}, ${said('firstName', 'lastName')}, ${said('nickname')}, id))`;

/**
 * By SQLite, which picks out a page long before twenty thousand customers are read and sorted here. Only the longest list
 * read is kept: whoever scrolls to the end would otherwise leave one for each page on the way.
 */
function readFirstByLabel(db: LocalDb, locationId: string, limit: number): readonly CatalogCustomer[] {
  const longest = catalogueRead(db, 'customer', locationId, 'first by label', () => ({
    limit: 0,
    customers: [] as readonly CatalogCustomer[],
  }));
  if (longest.limit < limit) Object.assign(longest, { limit, customers: selectFirstByLabel(db, locationId, limit) });
  return longest.customers.slice(0, limit);
}

const selectFirstByLabel = (db: LocalDb, locationId: string, limit: number): CatalogCustomer[] =>
  db
    .all<{ payload: string }>(
      `SELECT payload FROM catalog_entity WHERE kind = 'customer' AND location_id = ? AND JSON_VALID(payload)
        ORDER BY ${LABEL}, id LIMIT ?`,
      [locationId, limit],
    )
    .map(({ payload }) => JSON.parse(payload));
