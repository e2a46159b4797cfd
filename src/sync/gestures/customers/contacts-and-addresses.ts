import { newId } from '../../../platform/random/new-id';
import { upsertLocalAddressFields } from '../../../store/customers/addresses';
import { upsertLocalContactFields } from '../../../store/customers/contacts';
import type { AddressFields, ContactFields } from '../../../store/customers/records';
import type { LocalDb } from '../../../store/local-db';
import {
  createAddressCommand,
  createContactCommand,
  updateAddressCommand,
  updateContactCommand,
} from '../../outbox/commands/customer-commands';
import { currentCustomerId } from '../../cloud-ids/customer-renames';
import { enqueue } from '../../outbox/queue/enqueue';
import { gestureTime } from '../gesture';
import { correctRefused } from './correct-refused';
import { knownValues } from './known-values';

interface OfCustomer {
  customerId: string;
  locationId: string;
}

/** The till keeps no countries; the cloud does. */
interface Country {
  country: string | null;
}

export type NewContact = OfCustomer & ContactFields;
export type ContactEdit = OfCustomer & { id: string } & Partial<ContactFields>;
export type NewAddress = OfCustomer & AddressFields & Country & { street: string; postalCode: string; city: string };
export type AddressEdit = OfCustomer & { id: string } & Partial<AddressFields & Country>;

export function doCreateContact(db: LocalDb, { customerId, locationId, ...fields }: NewContact): string {
  const contact = { id: newId(), customerId: currentCustomerId(customerId), locationId };
  const occurredAt = gestureTime();
  db.transaction(() => {
    upsertLocalContactFields(db, { ...contact, origin: 'device', fields });
    enqueue(db, createContactCommand({ variables: { ...contact, ...knownValues(fields) }, occurredAt }));
  });
  return contact.id;
}

export function doUpdateContact(db: LocalDb, { id, customerId, locationId, ...fields }: ContactEdit): void {
  const owner = currentCustomerId(customerId);
  const occurredAt = gestureTime();
  db.transaction(() => {
    upsertLocalContactFields(db, { id, customerId: owner, locationId, origin: 'server', fields });
    if (correctRefused(db, owner, id, fields)) return;
    enqueue(db, updateContactCommand({ customerId: owner, variables: { id, locationId, ...fields }, occurredAt }));
  });
}

export function doCreateAddress(db: LocalDb, { customerId, locationId, ...fields }: NewAddress): string {
  const address = { id: newId(), customerId: currentCustomerId(customerId), locationId };
  const occurredAt = gestureTime();
  db.transaction(() => {
    upsertLocalAddressFields(db, { ...address, origin: 'device', fields });
    enqueue(db, createAddressCommand({ variables: { ...address, ...knownValues(fields) }, occurredAt }));
  });
  return address.id;
}

export function doUpdateAddress(db: LocalDb, { id, customerId, locationId, ...fields }: AddressEdit): void {
  const owner = currentCustomerId(customerId);
  const occurredAt = gestureTime();
  db.transaction(() => {
    upsertLocalAddressFields(db, { id, customerId: owner, locationId, origin: 'server', fields });
    if (correctRefused(db, owner, id, fields)) return;
    enqueue(db, updateAddressCommand({ customerId: owner, variables: { id, locationId, ...fields }, occurredAt }));
  });
}
