/*
 * Creates a lite customer along with an optional address and contact. The order matters: both need
 * the new customer's id, and the contact also takes the address's id, or null when no address was
 * given.
 */
import type { CloudContext } from '../context';
import { createAddress, createContact, type NewAddress, type NewContact } from './contacts';
import { createLiteCustomer, type NewCustomer } from './customer';

export interface LiteCustomer extends NewCustomer {
  contact?: Omit<NewContact, 'customerId' | 'locationId'> | null;
  address?: Omit<NewAddress, 'customerId' | 'locationId'> | null;
}

/** Somebody who calls for a delivery comes whole: name, phone and door. */
export function createLiteCustomerWhole({ contact, address, ...customer }: LiteCustomer, context: CloudContext) {
  const created = createLiteCustomer(customer, context);
  // Spread last below, so these ids win over anything in the input.
  const of = { customerId: created.id, locationId: customer.locationId };
  const door = address ? createAddress({ ...address, ...of }, context) : null;
  if (contact) createContact({ ...contact, addressId: door?.id ?? null, ...of }, context);
  return created;
}
