import { compareText } from '../../../domain/text-order';
import type { SomeCustomerFields } from '../customer-fields';
import { customerLabel } from '../customer-label';

export const sortedByLabel = <Customer extends SomeCustomerFields & { id: string }>(
  customers: readonly Customer[],
): Customer[] =>
  customers
    .map((customer) => ({ customer, key: customerLabel(customer, customer.id).toLowerCase() }))
    .sort((a, b) => compareText(a.key, b.key))
    .map(({ customer }) => customer);
