import type { CustomerKind } from '../../api/schema-enums';
import { readCustomersByIds } from '../catalogue/readers/customers';
import type { CatalogCustomer } from '../catalogue/records';
import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';
import { parseJson } from '../settings/parse-json';
import { emptyCustomerFields, normalizeCustomerFields } from './customer-fields';
import type { CustomerFields } from './customer-fields';
import {
  AT_LOCATION,
  fieldsOf,
  idsOf,
  laidOver,
  ONLY_READ,
  readOwnCopies,
  stateOf,
  WITH_IDS,
  withOwnCopies,
  writeOwnCopy,
} from './own-copies';
import type { OwnCopyRow, OwnCopyWrite } from './own-copies';
import type { CustomerConflict, CustomerRecord } from './records';

export interface OwnCustomerRow extends OwnCopyRow {
  /** Null on a row of an earlier till: the catalogue has to say. */
  kind: string | null;
  /** JSON, as the cloud sent it. */
  refused_detail: string | null;
}

export const readCustomer = (db: LocalDb, locationId: string, customerId: string): CustomerRecord | null =>
  readCustomersSeen(db, locationId, [customerId])[0] ?? null;

export const readCustomersSeen = (db: LocalDb, locationId: string, ids: readonly string[]): CustomerRecord[] =>
  withOwnCopies(
    readCustomersByIds(db, locationId, ids),
    readOwnCopies<OwnCustomerRow>(db, 'customer', locationId, WITH_IDS, JSON.stringify(ids)),
    (customer) => catalogueCustomer(customer, locationId),
    (row, customer) => ownCustomer(row, locationId, customer),
  );

/** The customers shown from the till's own copies. They are few, and what the catalogue says of them is out of date. */
export const readOwnCustomers = (db: LocalDb, locationId: string): readonly CustomerRecord[] =>
  cachedRead(db, `own-customers:${locationId}`, () => {
    const own = readOwnCopies(db, 'customer', locationId, AT_LOCATION, locationId);
    return readCustomersSeen(db, locationId, idsOf(own));
  });

/** Those who match as the till sees them now, among the ones that the catalogue found and those edited here. */
export function readCustomersMatching(
  db: LocalDb,
  locationId: string,
  found: readonly CatalogCustomer[],
  matches: (customer: CustomerRecord) => boolean,
): CustomerRecord[] {
  const own = readOwnCustomers(db, locationId).filter(matches);
  return readCustomersSeen(db, locationId, idsOf([...found, ...own])).filter(matches);
}

export const catalogueCustomer = (customer: CatalogCustomer, locationId: string): CustomerRecord => ({
  ...normalizeCustomerFields(customer),
  ...ONLY_READ,
  id: customer.id,
  locationId,
  isLite: customer.kind === 'lite',
  conflicts: [],
});

export const ownCustomer = (row: OwnCustomerRow, locationId: string, known?: CatalogCustomer): CustomerRecord => ({
  ...normalizeCustomerFields(fieldsOf(row) ?? {}),
  ...stateOf(row),
  id: row.id,
  locationId,
  isLite: (row.kind ?? known?.kind) === 'lite',
  conflicts: conflictsOf(row.refused_detail),
});

function conflictsOf(detail: string | null): CustomerConflict[] {
  const { conflicts } = (parseJson(detail) ?? {}) as { conflicts?: unknown };
  if (!Array.isArray(conflicts)) return [];
  return conflicts
    .filter((conflict) => typeof conflict?.id === 'string')
    .map(({ id, locationId }) => ({ id, locationId: typeof locationId === 'string' ? locationId : null }));
}

export function upsertLocalCustomerFields(
  db: LocalDb,
  customer: OwnCopyWrite<CustomerFields> & { kind: CustomerKind },
): void {
  const seen = readCustomer(db, customer.locationId, customer.id) ?? undefined;
  const fields = laidOver(emptyCustomerFields(), seen, customer.fields);
  writeOwnCopy(db, 'customer', customer, customer.kind, normalizeCustomerFields(fields));
}
