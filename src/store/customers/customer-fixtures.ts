import { replaceCatalog } from '../catalogue/catalogue-store';
import type { CatalogAddress, CatalogContact, CatalogCustomer } from '../catalogue/records';
import type { LocalDb } from '../local-db';
import { emptyCustomerFields } from './customer-fields';

type Some<Entity> = Partial<Entity> & { id: string };

const rowsOf = <Entity extends { id: string }>(records: readonly Entity[]) =>
  records.map((payload) => ({ id: payload.id, payload }));

/** What the last download brought; a test names the fields that matter to it. */
export function downloadCustomers(db: LocalDb, ...customers: Some<CatalogCustomer>[]): void {
  const records = customers.map((customer) => ({ ...emptyCustomerFields(), kind: 'fiscal' as const, ...customer }));
  replaceCatalog(db, 'customer', 'trattoria', rowsOf(records), '');
}

export function downloadContacts(db: LocalDb, ...contacts: Some<CatalogContact>[]): void {
  const nothing = { denomination: null, firstName: null, lastName: null, email: null, phone: null, addressId: null };
  const records = contacts.map((contact) => ({ ...nothing, customerId: 'rossi', receivesInvoices: false, ...contact }));
  replaceCatalog(db, 'contact', 'trattoria', rowsOf(records), '');
}

export function downloadAddresses(db: LocalDb, ...addresses: CatalogAddress[]): void {
  replaceCatalog(db, 'address', 'trattoria', rowsOf(addresses), '');
}
