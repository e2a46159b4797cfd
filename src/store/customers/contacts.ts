import { readContactsByIds } from '../catalogue/readers/customers';
import type { CatalogContact } from '../catalogue/records';
import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';
import {
  AT_LOCATION,
  fieldsOf,
  idsOf,
  laidOver,
  ONLY_READ,
  readOwnCopies,
  stateOf,
  WITH_IDS,
  withOwnCopies,
  writeOwnCopy,
} from './own-copies';
import type { OwnCopyWrite, OwnDetailRow } from './own-copies';
import type { ContactFields, ContactRecord } from './records';

const NO_CONTACT: ContactFields = {
  firstName: null,
  lastName: null,
  denomination: null,
  email: null,
  phone: null,
  addressId: null,
};

export const readContactsOfCustomer = (db: LocalDb, locationId: string, customerId: string): ContactRecord[] =>
  seen(
    contactsOfCustomer(db, locationId, customerId),
    readOwnCopies(db, 'contact', locationId, 'customer_id = ?', customerId),
  );

export const readContactsSeen = (db: LocalDb, locationId: string, ids: readonly string[]): ContactRecord[] =>
  seen(readContactsByIds(db, locationId, ids), readOwnCopies(db, 'contact', locationId, WITH_IDS, JSON.stringify(ids)));

/** Those that match as the till sees them now, among the ones that the catalogue found and those edited here. */
export function readContactsMatching(
  db: LocalDb,
  locationId: string,
  found: readonly CatalogContact[],
  matches: (contact: ContactRecord) => boolean,
): ContactRecord[] {
  const own = cachedRead(db, `own-contacts:${locationId}`, () =>
    seen([], readOwnCopies(db, 'contact', locationId, AT_LOCATION, locationId)),
  );
  return readContactsSeen(db, locationId, idsOf([...found, ...own.filter(matches)])).filter(matches);
}

/** Written so that the index of contacts by customer serves it: a till may know twenty thousand. */
const contactsOfCustomer = (db: LocalDb, locationId: string, customerId: string): CatalogContact[] =>
  db
    .all<{ payload: string }>(
      `SELECT payload FROM catalog_entity
        WHERE kind = 'contact' AND location_id = ? AND json_extract(payload, '$.customerId') = ?`,
      [locationId, customerId],
    )
    .map(({ payload }) => JSON.parse(payload));

const seen = (known: readonly CatalogContact[], own: readonly OwnDetailRow[]): ContactRecord[] =>
  withOwnCopies(known, own, catalogueContact, ownContact);

const catalogueContact = (contact: CatalogContact): ContactRecord => ({
  ...contact,
  ...ONLY_READ,
  receivesInvoices: contact.receivesInvoices === true,
});

export const ownContact = (row: OwnDetailRow, known?: CatalogContact): ContactRecord => ({
  ...NO_CONTACT,
  ...fieldsOf(row),
  ...stateOf(row),
  id: row.id,
  customerId: row.customer_id,
  // Only the office says so; the till has no field for it.
  receivesInvoices: known?.receivesInvoices === true,
});

export function upsertLocalContactFields(
  db: LocalDb,
  contact: OwnCopyWrite<ContactFields> & { customerId: string },
): void {
  const before = readContactsSeen(db, contact.locationId, [contact.id])[0];
  writeOwnCopy(db, 'contact', contact, contact.customerId, laidOver(NO_CONTACT, before, contact.fields));
}
