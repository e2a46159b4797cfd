import type { CatalogContact } from '../catalogue/records';
import type { LocalDb } from '../local-db';
import type { ContactFields, ContactRecord } from './records';
import { seenRecords, type OwnCopyWrite } from './seen-records';

export const CONTACTS = seenRecords({
  kind: 'contact',
  fieldsOf: ({
    firstName = null,
    lastName = null,
    denomination = null,
    email = null,
    phone = null,
    addressId = null,
  }: Partial<ContactFields>): ContactFields => ({ firstName, lastName, denomination, email, phone, addressId }),
  factsOf: ({ known, copy }) => ({
    customerId: (copy?.customer_id ?? known?.customerId)!,
    // Only the office says so: the till has no field for it.
    receivesInvoices: known?.receivesInvoices === true,
  }),
});

export const readContactsOfCustomer = (db: LocalDb, locationId: string, customerId: string): ContactRecord[] =>
  CONTACTS.merge(
    locationId,
    readCatalogueContacts(db, locationId, customerId),
    CONTACTS.readOwnCopies(db, locationId, 'customer_id = ?', customerId),
  );

/** Written as the index of contacts by customer has it: a till may know twenty thousand. */
const readCatalogueContacts = (db: LocalDb, locationId: string, customerId: string): CatalogContact[] =>
  db
    .all<{ payload: string }>(
      `SELECT payload FROM catalog_entity
        WHERE kind = 'contact' AND location_id = ? AND JSON_VALID(payload) AND json_extract(payload, '$.customerId') = ?`,
      [locationId, customerId],
    )
    .map(({ payload }) => JSON.parse(payload));

export const upsertLocalContactFields = (
  db: LocalDb,
  contact: OwnCopyWrite<ContactFields> & { customerId: string },
): void => CONTACTS.write(db, contact, contact.customerId);
