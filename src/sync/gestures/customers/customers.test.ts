import { beforeEach, expect, it } from 'vitest';
import { readAllAddresses } from '../../../store/customers/addresses';
import { readContactsOfCustomer } from '../../../store/customers/contacts';
import { emptyCustomerFields } from '../../../store/customers/customer-fields';
import { downloadContacts, downloadCustomers } from '../../../store/customers/customer-fixtures';
import { readCustomer } from '../../../store/customers/customers';
import type { LocalDb } from '../../../store/local-db';
import { newTillDb } from '../../../store/orders/order-fixtures';
import { queuedGestures } from '../gesture-fixtures';
import { doCreateAddress, doCreateContact, doUpdateAddress, doUpdateContact } from './contacts-and-addresses';
import { doCreateLiteCustomer } from './lite-customer';
import { doCreateCustomer, doUpdateCustomer } from './save-customer';

const locationId = 'trattoria';
const PERSON = { ...emptyCustomerFields(), firstName: 'Anna', lastName: 'Rossi' };

let db: LocalDb;
beforeEach(() => void (db = newTillDb()));

it('makes a customer and tells the cloud what is known of them', () => {
  const id = doCreateCustomer(db, { locationId, fields: { ...PERSON, vatNumber: 'IT', note: ' ' } });
  expect(readCustomer(db, locationId, id)).toMatchObject({ ...PERSON, isLite: true, origin: 'device', pending: true });
  expect(queuedGestures(db, id)).toEqual([
    { kind: 'createCustomer', id, locationId, firstName: 'Anna', lastName: 'Rossi' },
  ]);
});

it('tells the cloud only what a correction changes', () => {
  downloadCustomers(db, { id: 'rossi', ...PERSON, vatNumber: 'IT01234567890', note: 'vip' });
  const fields = { ...PERSON, vatNumber: '01234567890', note: null };
  expect(doUpdateCustomer(db, locationId, 'rossi', fields)).toEqual({ note: null });
  expect(doUpdateCustomer(db, locationId, 'rossi', fields)).toEqual({});
  expect(queuedGestures(db, 'rossi')).toEqual([
    { kind: 'updateCustomer', id: 'rossi', locationId, note: null, editedAt: expect.any(String) },
  ]);
  expect(() => doUpdateCustomer(db, locationId, 'nobody', fields)).toThrow(
    'local_customer: questo cliente non è su questa cassa: nobody',
  );
});

it('takes down a caller with phone and door in one command', () => {
  const names = { firstName: 'Anna', lastName: 'Rossi', companyName: null };
  const door = { street: 'Via Roma', houseNumber: null, postalCode: '20121', city: 'Milano', province: 'MI' };
  const { customerId, contactId, addressId } = doCreateLiteCustomer(db, {
    locationId,
    ...names,
    phone: '347 1234567',
    address: door,
  });
  expect(readCustomer(db, locationId, customerId)).toMatchObject({ ...names, isLite: true });
  expect(readContactsOfCustomer(db, locationId, customerId)).toMatchObject([
    { id: contactId, phone: '347 1234567', addressId },
  ]);
  expect(readAllAddresses(db, locationId)).toMatchObject([{ id: addressId, customerId, ...door, label: null }]);
  expect(queuedGestures(db, customerId)).toEqual([
    {
      kind: 'createLiteCustomer',
      id: customerId,
      locationId,
      firstName: 'Anna',
      lastName: 'Rossi',
      contact: { id: contactId, phone: '347 1234567' },
      address: { id: addressId, street: 'Via Roma', postalCode: '20121', city: 'Milano', province: 'MI' },
    },
  ]);

  const onlyName = doCreateLiteCustomer(db, { locationId, ...names, phone: null });
  expect(onlyName).toMatchObject({ contactId: null, addressId: null });
  expect(queuedGestures(db, onlyName.customerId)[0]).not.toHaveProperty('contact');
});

it("edits a customer's contacts and addresses in the customer's lane", () => {
  const rossi = { customerId: 'rossi', locationId };
  const nothing = { denomination: null, firstName: null, lastName: null, email: null, addressId: null };
  downloadContacts(db, { id: 'known', firstName: 'Anna', phone: '02 1' });
  const contact = doCreateContact(db, { ...rossi, ...nothing, phone: '347 1' });
  doUpdateContact(db, { ...rossi, id: 'known', phone: null });
  const home = {
    street: 'Via Roma',
    houseNumber: null,
    postalCode: '20121',
    city: 'Milano',
    province: null,
    label: null,
  };
  const address = doCreateAddress(db, { ...rossi, ...home, country: 'IT' });
  doUpdateAddress(db, { ...rossi, id: address, houseNumber: '2', country: null });

  expect(queuedGestures(db, 'rossi')).toEqual([
    { kind: 'createContact', id: contact, ...rossi, phone: '347 1' },
    { kind: 'updateContact', id: 'known', locationId, phone: null },
    {
      kind: 'createAddress',
      id: address,
      ...rossi,
      street: 'Via Roma',
      postalCode: '20121',
      city: 'Milano',
      country: 'IT',
    },
    { kind: 'updateAddress', id: address, locationId, houseNumber: '2', country: null },
  ]);
  expect(readContactsOfCustomer(db, locationId, 'rossi')).toMatchObject([
    { id: 'known', firstName: 'Anna', phone: null },
    { id: contact, phone: '347 1' },
  ]);
  expect(readAllAddresses(db, locationId)).toMatchObject([{ ...home, houseNumber: '2' }]);
});

it('keeps no contact that it cannot tell the cloud of', () => {
  expect(() => doUpdateContact(db, { id: 'known', customerId: '', locationId, phone: '02 1' })).toThrow();
  expect(db.all('SELECT id FROM local_contact')).toEqual([]);
});
