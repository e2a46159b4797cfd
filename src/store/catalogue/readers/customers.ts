import { compareText } from '../../../domain/text-order';
import type { LocalDb } from '../../local-db';
import { catalogueRead } from '../catalogue-memo';
import { readCatalog } from '../catalogue-store';
import type { CatalogCustomer } from '../records';
import { searchCatalogue, wordPatterns } from '../search-catalogue';

export const CUSTOMER_SEARCH_FIELDS = [
  'companyName',
  'firstName',
  'lastName',
  'nickname',
  'vatNumber',
  'fiscalCode',
  'legalCity',
] as const;
export const CONTACT_SEARCH_FIELDS = ['denomination', 'firstName', 'lastName'] as const;

export const readCustomers = (db: LocalDb, locationId: string): readonly CatalogCustomer[] =>
  catalogueRead(db, 'customer', locationId, 'by name', () =>
    readCatalog(db, 'customer', locationId)
      .map((customer) => ({ customer, key: customerSortKey(customer) }))
      .sort((a, b) => compareText(a.key, b.key))
      .map(({ customer }) => customer),
  );

export function customerSortKey(
  customer: Pick<CatalogCustomer, 'id' | 'companyName' | 'lastName' | 'firstName'>,
): string {
  const names = [customer.companyName, customer.lastName, customer.firstName].filter((name) => name?.trim());
  return names.length === 0 ? customer.id : names.join(' ').toLowerCase();
}

export const readAddresses = (db: LocalDb, locationId: string) => readCatalog(db, 'address', locationId);

/** The first customers, by id, whose names, tax ids or town hold the text. The needle comes in lower case. */
export const readCustomersByTextNeedle = (db: LocalDb, locationId: string, needle: string, limit: number) =>
  searchCatalogue(db, 'customer', locationId, holding(needle, CUSTOMER_SEARCH_FIELDS, limit));

export const readContactsByNameNeedle = (db: LocalDb, locationId: string, needle: string, limit: number) =>
  searchCatalogue(db, 'contact', locationId, holding(needle, CONTACT_SEARCH_FIELDS, limit));

const holding = <Field extends string>(needle: string, fields: readonly Field[], limit: number) => ({
  patterns: wordPatterns(needle),
  matches: (record: { [Name in Field]: string | null }) =>
    fields
      .map((field) => record[field] ?? '')
      .join(' ')
      .toLowerCase()
      .includes(needle),
  limit,
});
