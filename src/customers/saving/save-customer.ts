import { log } from '../../platform/log';
import { canonicalTaxIds, type CustomerFields } from '../../store/customers/customer-fields';
import type { CustomerRecord } from '../../store/customers/records';
import type { LocalDb } from '../../store/local-db';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';
import { doCreateCustomer, doUpdateCustomer } from '../../sync/gestures/customers/save-customer';
import { addInvoiceEmail } from './invoice-email';

export interface CustomerToSave {
  locationId: string;
  /** Null for a new one. */
  customer: Pick<CustomerRecord, 'id'> | null;
  fields: CustomerFields;
  /** An address that the customer's invoices go to from now on. */
  invoiceEmail?: string;
  /** Called once all is written. */
  onQueued(): void;
}

/** One press of the form's save button, written whole or not at all. Answers the customer's id. */
export function saveCustomer(db: LocalDb, { locationId, customer, fields, invoiceEmail, onQueued }: CustomerToSave) {
  const kept = canonicalTaxIds(fields);
  const id = db.transaction(() => {
    const saved = customer ? correct(db, locationId, customer.id, kept) : create(db, locationId, kept);
    addInvoiceEmail(db, locationId, saved, invoiceEmail);
    return saved;
  });
  onQueued();
  return id;
}

function create(db: LocalDb, locationId: string, fields: CustomerFields): string {
  const id = doCreateCustomer(db, { locationId, fields });
  log.info('clienti: cliente coniato su questa cassa', id);
  return id;
}

function correct(db: LocalDb, locationId: string, customerId: string, fields: CustomerFields): string {
  const id = currentCustomerId(customerId);
  const changes = Object.keys(doUpdateCustomer(db, locationId, id, fields)).length;
  log.info('clienti: cliente corretto su questa cassa', `${id} · ${changes} campi`);
  return id;
}
