import { newId } from '../../../platform/random/new-id';
import { upsertLocalAddressFields } from '../../../store/customers/addresses';
import { upsertLocalContactFields } from '../../../store/customers/contacts';
import { upsertLocalCustomerFields } from '../../../store/customers/customers';
import type { LocalDb } from '../../../store/local-db';
import { createLiteCustomerCommand } from '../../outbox/commands/customer-commands';
import { enqueue } from '../../outbox/queue/enqueue';
import { gestureTime } from '../gesture';
import { knownValues } from './known-values';

export interface LiteCustomer {
  locationId: string;
  firstName: string | null;
  lastName: string | null;
  companyName: string | null;
  phone: string | null;
  address?: {
    street: string;
    houseNumber: string | null;
    postalCode: string;
    city: string;
    province: string | null;
  };
}

export interface LiteCustomerIds {
  customerId: string;
  /** Null without a phone. */
  contactId: string | null;
  /** Null without an address. */
  addressId: string | null;
}

/** Somebody who orders by phone: a name, a number and perhaps where to deliver. */
export function doCreateLiteCustomer(db: LocalDb, request: LiteCustomer): LiteCustomerIds {
  const { locationId, firstName, lastName, companyName, phone, address } = request;
  const names = { firstName, lastName, companyName };
  const customerId = newId();
  const contactId = phone === null ? null : newId();
  const addressId = address ? newId() : null;
  const occurredAt = gestureTime();
  const made = { locationId, origin: 'device' } as const;

  db.transaction(() => {
    upsertLocalCustomerFields(db, { ...made, id: customerId, kind: 'lite', fields: names });
    if (addressId) upsertLocalAddressFields(db, { ...made, id: addressId, customerId, fields: { ...address } });
    if (contactId) upsertLocalContactFields(db, { ...made, id: contactId, customerId, fields: { phone, addressId } });
    const variables = {
      id: customerId,
      locationId,
      ...knownValues(names),
      ...(contactId && { contact: { id: contactId, phone } }),
      ...(addressId && { address: { id: addressId, ...knownValues(address!) } }),
    };
    enqueue(db, createLiteCustomerCommand({ variables, occurredAt }));
  });
  return { customerId, contactId, addressId };
}
