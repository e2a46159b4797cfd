import {
  mergeIntoExisting,
  normalizeCustomerFields,
  type CustomerFields,
  type SomeCustomerFields,
} from '../../store/customers/customer-fields';
import { readCustomer } from '../../store/customers/customers';
import type { LocalDb } from '../../store/local-db';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';
import type { DuplicateMatch } from '../saving/duplicate-online';
import { addInvoiceEmail } from '../saving/invoice-email';
import { saveCustomer } from '../saving/save-customer';
import { reviveArchivedCustomer } from '../saving/server-copies';
import { changesOf, type CustomerDraft, type CustomerEdit } from './customer-draft';

// The form tells its owner once everything is written.
const later = () => {};

/** What the operator left alone takes the value that the till has by now, or an old one would go back to the cloud. */
export function fieldsToSave(db: LocalDb, locationId: string, edit: CustomerEdit): CustomerFields {
  const { edited, fields } = edit;
  if (!edited) return fields;
  const now = readCustomer(db, locationId, currentCustomerId(edited.id)) ?? edited;
  return { ...normalizeCustomerFields(now), ...changesOf(edit) };
}

export function saveDraft(db: LocalDb, locationId: string, draft: CustomerDraft): string {
  const { edited, invoiceEmail } = draft;
  return db.transaction(() => {
    const isGone = edited && readCustomer(db, locationId, currentCustomerId(edited.id)) === null;
    if (isGone) reviveArchivedCustomer(db, locationId, edited);
    const fields = fieldsToSave(db, locationId, draft);
    return saveCustomer(db, { locationId, customer: edited, fields, invoiceEmail, onQueued: later });
  });
}

/** The customer is known with just these data. */
export function chooseExisting(db: LocalDb, locationId: string, { customer }: DuplicateMatch, invoiceEmail: string) {
  db.transaction(() => addInvoiceEmail(db, locationId, customer.id, invoiceEmail));
  return customer.id;
}

/** Lays what was typed for a new customer over the one who exists, taken back from the archive if need be. */
export function updateExisting(
  db: LocalDb,
  locationId: string,
  { customer, archived }: DuplicateMatch,
  typed: SomeCustomerFields,
  invoiceEmail: string,
): string {
  return db.transaction(() => {
    if (archived) reviveArchivedCustomer(db, locationId, customer);
    // The office may have corrected them while the operator was being asked.
    const now = readCustomer(db, locationId, currentCustomerId(customer.id)) ?? customer;
    const fields = mergeIntoExisting(normalizeCustomerFields(now), typed);
    return saveCustomer(db, { locationId, customer: now, fields, invoiceEmail, onQueued: later });
  });
}
