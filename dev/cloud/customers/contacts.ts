import { businessOf, type AtLocation } from '../at-location';
import type { CloudContext } from '../context';
import { customerAt, refuse } from './customer';
import type { AddressRecord, ContactRecord } from './records';

type Given<Kept, Required extends keyof Kept> = Partial<Omit<Kept, 'businessId'>> & Pick<Kept, Required>;
const EMPTY_CONTACT = {
  denomination: null,
  firstName: null,
  lastName: null,
  email: null,
  phone: null,
  addressId: null,
  receivesInvoices: false,
  receivesReports: false,
};

export type NewContact = AtLocation & Given<ContactRecord, 'customerId'>;

export function createContact({ locationId, ...contact }: NewContact, context: CloudContext): ContactRecord {
  const id = contact.id ?? context.clock.newId();
  const { businessId } = customerAt(context, locationId, contact.customerId);
  if (context.state.contacts.get(id)) throw refuse('contact_id_taken');
  return keepContact({ ...EMPTY_CONTACT, ...contact, id, businessId }, context);
}

export function updateContact(
  { locationId, ...changes }: AtLocation & Given<ContactRecord, 'id'>,
  context: CloudContext,
): ContactRecord {
  const old = context.state.contacts.get(changes.id);
  if (old?.businessId !== businessOf(context, { locationId })) throw refuse('contact_customer_business_mismatch');
  return keepContact({ ...old, ...changes }, context);
}

function keepContact(contact: ContactRecord, { state }: CloudContext): ContactRecord {
  if (contact.addressId !== null && state.addresses.get(contact.addressId)?.customerId !== contact.customerId) {
    throw refuse('contact_address_customer_mismatch');
  }
  return state.contacts.put(contact);
}

const EMPTY_ADDRESS = { houseNumber: null, province: null, label: null, country: null, position: null };

export type NewAddress = AtLocation & Given<AddressRecord, 'city' | 'customerId' | 'postalCode' | 'street'>;

export function createAddress({ locationId, ...address }: NewAddress, context: CloudContext): AddressRecord {
  const id = address.id ?? context.clock.newId();
  const { businessId } = customerAt(context, locationId, address.customerId);
  if (context.state.addresses.get(id)) throw refuse('address_id_taken');
  return keepAddress({ ...EMPTY_ADDRESS, ...address, id, businessId }, context);
}

export function updateAddress(
  { locationId, ...changes }: AtLocation & Given<AddressRecord, 'id'>,
  context: CloudContext,
): AddressRecord {
  const old = context.state.addresses.get(changes.id);
  if (old?.businessId !== businessOf(context, { locationId })) throw refuse('address_customer_business_mismatch');
  return keepAddress({ ...old, ...changes }, context);
}

function keepAddress(address: AddressRecord, { state }: CloudContext): AddressRecord {
  const missing = (['street', 'postalCode', 'city'] as const).find((field) => !address[field]?.trim());
  if (missing) throw refuse('address_field_required', { field: missing });
  return state.addresses.put(address);
}
