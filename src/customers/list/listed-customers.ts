import type { CustomerToInvoice } from '../../api/operations/customers/invoicing';
import { ordersTotalCents } from '../../documents/list/document-rows';
import { readCustomer } from '../../store/customers/customers';
import type { CustomerRecord } from '../../store/customers/records';
import { customerBrowseView } from '../../store/customers/search/browse-customers';
import type { LocalDb } from '../../store/local-db';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';

/** The first customers by name. Whoever was just made here stands before them all. */
export function browseCustomers(
  db: LocalDb,
  locationId: string,
  limit: number,
  createdId: string | null,
): { rows: readonly CustomerRecord[]; hasMore: boolean } {
  const { rows, hasMore } = customerBrowseView(db, locationId, limit);
  const created = createdId === null ? null : readCustomer(db, locationId, currentCustomerId(createdId));
  return { rows: created ? [created, ...rows.filter(({ id }) => id !== created.id)] : rows, hasMore };
}

export const centsToInvoice = (entries: readonly CustomerToInvoice[]): ReadonlyMap<string, number> =>
  new Map(entries.map((entry) => [entry.customerId, ordersTotalCents(entry)]));

/** "12 clienti trovati" */
export function customersSummary(count: number, isSearch: boolean): string {
  const [customers, found] = count === 1 ? ['cliente', 'trovato'] : ['clienti', 'trovati'];
  return [count, customers, isSearch && found].filter((word) => word !== false).join(' ');
}
