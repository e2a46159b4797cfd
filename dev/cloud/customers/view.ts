/*
 * Shapes stored records into what the queries answer, adding a display name, a phone or flat
 * coordinates without changing the record. Values that need other records are functions, looked up
 * only when called.
 */
import type { CloudContext } from '../context';
import type { AddressRecord, ContactRecord, CustomerRecord } from './records';

interface NamedParts {
  firstName: string | null;
  lastName: string | null;
}

/**
 * Null and empty parts are dropped before joining, so a single name gets no stray space.
 */
const fullName = ({ firstName, lastName }: NamedParts) => [firstName, lastName].filter(Boolean).join(' ');

export const customerView = (customer: CustomerRecord, { state }: CloudContext) => ({
  ...customer,
  displayName: customer.companyName ?? fullName(customer),
  phone: () => state.contacts.where('customerId', customer.id).find(({ phone }) => phone)?.phone ?? null,
});

export const contactView = (contact: ContactRecord, context: CloudContext) => ({
  ...contact,
  // Falls back from the contact's denomination to their name and then to their customer's name.
  // Empty text counts as missing here.
  displayName: () =>
    contact.denomination ||
    fullName(contact) ||
    customerView(context.state.customers.get(contact.customerId)!, context).displayName,
});

export const addressView = (address: AddressRecord) => ({
  ...address,
  country: address.country ?? 'IT',
  latitude: address.position?.latitude ?? null,
  longitude: address.position?.longitude ?? null,
});
