import { fieldsToSave } from '../../customers/form/save-draft';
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
import type { EditedCustomer } from './fulfillment-form';
import { trimmedOrNull } from './order-data';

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

const NAMELESS = { denomination: null, firstName: null, lastName: null, email: null, addressId: null };

export function saveEditedCustomer(
  db: LocalDb,
  locationId: string,
  { known: { record, contact }, fields, phone: typed }: EditedCustomer,
  onQueued: () => void,
): void {
  const of = { locationId, customerId: record.id };
  const phone = trimmedOrNull(typed);
  // Somebody else may have corrected the number meanwhile.
  const isOtherPhone = phone !== (contact?.phone ?? null);
  db.transaction(() => {
    doUpdateCustomer(db, locationId, record.id, fieldsToSave(db, locationId, { edited: record, fields }));
    if (isOtherPhone && contact) doUpdateContact(db, { ...of, id: contact.id, phone });
    if (isOtherPhone && !contact) doCreateContact(db, { ...of, ...NAMELESS, phone });
  });
  onQueued();
}
