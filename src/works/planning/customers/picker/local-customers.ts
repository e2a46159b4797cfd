import type { WorkCustomerAddress } from '../../../../api/operations/works/work-customers';
import { readAddresses, readCustomers, readCustomersByTextNeedle } from '../../../../store/catalogue/readers/customers';
import type { CatalogAddress } from '../../../../store/catalogue/records';
import { customerLabel } from '../../../../store/customers/customer-label';
import type { LocalDb } from '../../../../store/local-db';

export interface PickableCustomer {
  id: string;
  displayName: string;
  addresses: Pick<WorkCustomerAddress, 'id' | 'label' | 'street' | 'houseNumber' | 'city'>[];
}

/** More than anybody reads before they type another letter. */
const LOCAL_CUSTOMER_CAP = 30;

/** The customers whom the device knows without asking anybody; without a text the first by name. */
export function localPickableCustomers(db: LocalDb, locationId: string, query: string): PickableCustomer[] {
  const needle = query.trim().toLowerCase();
  const customers = needle
    ? readCustomersByTextNeedle(db, locationId, needle, LOCAL_CUSTOMER_CAP)
    : readCustomers(db, locationId).slice(0, LOCAL_CUSTOMER_CAP);
  if (customers.length === 0) return [];
  const addresses = addressesOf(
    customers.map(({ id }) => id),
    readAddresses(db, locationId),
  );
  return customers.map((customer) => ({
    id: customer.id,
    displayName: customerLabel(customer, 'Cliente senza nome'),
    addresses: addresses.get(customer.id) ?? [],
  }));
}

function addressesOf(customerIds: readonly string[], addresses: readonly CatalogAddress[]) {
  const byCustomer = new Map(customerIds.map((id): [string, PickableCustomer['addresses']] => [id, []]));
  for (const { customerId, id, label, street, houseNumber, city } of addresses) {
    byCustomer.get(customerId)?.push({ id, label, street, houseNumber, city });
  }
  return byCustomer;
}
