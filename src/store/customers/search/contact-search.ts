import { contactDisplayName } from '../../../domain/customers/contact-name';
import { phoneKey } from '../../../domain/customers/phone-numbers';
import { readContactsByNameNeedle } from '../../catalogue/readers/customers';
import type { CatalogContact } from '../../catalogue/records';
import { searchCatalogue, spreadPattern } from '../../catalogue/search-catalogue';
import type { LocalDb } from '../../local-db';
import { CONTACTS } from '../contacts';
import { CUSTOMERS, readCustomer } from '../customers';
import type { ContactRecord, CustomerRecord } from '../records';
import { CANDIDATES, capped, CUSTOMER_LIST_CAP, customerListView, type CustomerSearchView } from './customer-search';
import { sortedByLabel } from './sorted-by-label';

/** Fewer digits are a house number or a year. */
const MIN_PHONE_DIGITS = 3;

export interface CustomerContactHit {
  customerId: string;
  contactId: string;
  displayName: string;
  phone: string | null;
}

const hitOf = (contact: ContactRecord, customer: CustomerRecord): CustomerContactHit => ({
  customerId: contact.customerId,
  contactId: contact.id,
  displayName: contactDisplayName(contact, customer),
  phone: contact.phone,
});

/** `customerListView`, and behind it the customers whose contacts go by this name or have this number. */
export function customerListViewWithContacts(
  db: LocalDb,
  locationId: string,
  query: string,
): CustomerSearchView<CustomerRecord> {
  const direct = customerListView(db, locationId, query);
  if (direct.needsQuery) return direct;
  const listed = new Set(direct.rows.map(({ id }) => id));
  const others = findContacts(db, locationId, query.trim())
    .slice(0, CUSTOMER_LIST_CAP)
    .map(({ customerId }) => customerId)
    .filter((id) => !listed.has(id));
  const found = sortedByLabel(CUSTOMERS.readByIds(db, locationId, others));
  return capped([...direct.rows, ...found], direct.truncatedCount);
}

function findContacts(db: LocalDb, locationId: string, text: string): ContactRecord[] {
  const needle = text.toLowerCase();
  const phone = text.replace(/\D/g, '').length < MIN_PHONE_DIGITS ? null : phoneKey(text);
  const found = [
    ...readContactsByNameNeedle(db, locationId, needle, CANDIDATES),
    ...contactsWithPhone(db, locationId, phone),
  ];
  return CONTACTS.readMatching(
    db,
    locationId,
    found,
    (contact) => nameText(contact).includes(needle) || (phone !== null && phoneKey(contact.phone) === phone),
  );
}

const nameText = ({ firstName, lastName, denomination }: ContactRecord) =>
  [firstName, lastName, denomination]
    .filter((name) => name?.trim())
    .join(' ')
    .toLowerCase();

/** Who is calling: the first contact with the number whose customer the till knows. */
export function findCustomerByPhone(db: LocalDb, locationId: string, number: string): CustomerContactHit | null {
  const phone = phoneKey(number);
  if (phone === null) return null;
  const found = contactsWithPhone(db, locationId, phone);
  for (const contact of CONTACTS.readMatching(db, locationId, found, (seen) => phoneKey(seen.phone) === phone)) {
    const customer = readCustomer(db, locationId, contact.customerId);
    if (customer !== null) return hitOf(contact, customer);
  }
  return null;
}

/** What the cloud calls whoever has the number: another till may have written them down after the customers were last read. */
export const nameOfPhone = (db: LocalDb, locationId: string, number: string): string | null =>
  contactsWithPhone(db, locationId, phoneKey(number)).find(({ displayName }) => displayName)?.displayName ?? null;

const contactsWithPhone = (db: LocalDb, locationId: string, phone: string | null): readonly CatalogContact[] =>
  phone === null
    ? []
    : searchCatalogue(db, 'contact', locationId, {
        patterns: [spreadPattern(phone)],
        matches: (contact) => phoneKey(contact.phone) === phone,
      });
