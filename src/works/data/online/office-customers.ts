import type {
  OfficeAddress,
  OfficeCustomer,
  WorkCustomerAddress,
  WorkCustomerItem,
} from '../../../api/operations/works/work-customers';
import { CustomerKind } from '../../../api/schema-enums';
import { customerName } from '../../../domain/customers/full-name';

export const officeDisplayName = (customer: Omit<OfficeCustomer, 'id' | 'kind'>): string =>
  customerName(customer) || '—';

const withoutCustomer = ({ customerId: _, ...address }: OfficeAddress): WorkCustomerAddress => address;

/** The office's customers in the shape in which a technician gets their own. */
export function officeCustomerItems(
  customers: readonly OfficeCustomer[],
  addresses: readonly OfficeAddress[],
): WorkCustomerItem[] {
  const byCustomer = new Map<string, WorkCustomerAddress[]>();
  for (const address of addresses) {
    const known = byCustomer.get(address.customerId);
    if (known) known.push(withoutCustomer(address));
    else byCustomer.set(address.customerId, [withoutCustomer(address)]);
  }
  return customers.map(({ kind, ...customer }) => ({
    ...customer,
    lite: kind === CustomerKind.Lite,
    displayName: officeDisplayName(customer),
    addresses: byCustomer.get(customer.id) ?? [],
  }));
}
