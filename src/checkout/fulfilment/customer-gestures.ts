import type { CustomerFields } from '../../store/customers/customer-fields';
import type { LocalDb } from '../../store/local-db';
import {
  doCreateAddress,
  doCreateContact,
  doUpdateAddress,
  doUpdateContact,
  type AddressEdit,
  type NewAddress,
} from '../../sync/gestures/customers/contacts-and-addresses';
import {
  doCreateLiteCustomer,
  type LiteCustomer,
  type LiteCustomerIds,
} from '../../sync/gestures/customers/lite-customer';
import { doUpdateCustomer } from '../../sync/gestures/customers/save-customer';

export function createLiteCustomer(db: LocalDb, input: LiteCustomer, onQueued: () => void): LiteCustomerIds {
  const ids = doCreateLiteCustomer(db, input);
  onQueued();
  return ids;
}

export function createCustomerAddress(db: LocalDb, input: NewAddress, onQueued: () => void): string {
  const id = doCreateAddress(db, input);
  onQueued();
  return id;
}

export function saveEditedAddress(db: LocalDb, input: AddressEdit, onQueued: () => void): void {
  doUpdateAddress(db, input);
  onQueued();
}

interface CustomerEdit {
  locationId: string;
  customerId: string;
  fields: CustomerFields;
  /** Who had the number so far. */
  contactId: string | null;
  phone: string | null;
}

const NAMELESS = { denomination: null, firstName: null, lastName: null, email: null, addressId: null };

export function saveEditedCustomer(db: LocalDb, edit: CustomerEdit, onQueued: () => void): void {
  const { locationId, customerId, fields, contactId, phone } = edit;
  const of = { locationId, customerId };
  doUpdateCustomer(db, locationId, customerId, fields);
  if (contactId !== null) doUpdateContact(db, { ...of, id: contactId, phone });
  else if (phone !== null) doCreateContact(db, { ...of, ...NAMELESS, phone });
  onQueued();
}
