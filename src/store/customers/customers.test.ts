import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../local-db';
import { newTillDb } from '../orders/order-fixtures';
import { readAllAddresses, upsertLocalAddressFields } from './addresses';
import { dropLocalCustomerEdits, pruneSyncedCustomers } from './catalogue-copies';
import { readContactsOfCustomer, upsertLocalContactFields } from './contacts';
import { markRefused, markSynced } from './copy-marks';
import { downloadAddresses, downloadContacts, downloadCustomers } from './customer-fixtures';
import { readCustomer, upsertLocalCustomerFields } from './customers';
import { checkoutPickBlockOf, customerInvoiceReady, invoiceBlockOf } from './invoice-block';

const HERE = 'trattoria';
const AT = '2026-03-01T12:00:00.000Z';

let db: LocalDb;
beforeEach(() => void (db = newTillDb()));

const rossi = () => readCustomer(db, HERE, 'rossi');
const edit = (note: string, origin: 'device' | 'server' = 'server') =>
  upsertLocalCustomerFields(db, { id: 'rossi', locationId: HERE, origin, kind: 'fiscal', fields: { note } });

it('shows a customer made here until the catalogue has them', () => {
  edit('made here', 'device');
  expect(rossi()).toMatchObject({ note: 'made here', origin: 'device', pending: true });
  markSynced(db, 'customer', 'rossi', AT);
  expect(rossi()).toMatchObject({ note: 'made here', pending: false });
  expect(pruneSyncedCustomers(db, HERE)).toBe(0);
  downloadCustomers(db, { id: 'rossi', note: 'from the office' });
  expect(rossi()).toMatchObject({ note: 'from the office', origin: null });
  expect(pruneSyncedCustomers(db, HERE)).toBe(1);
  expect(db.all('SELECT id FROM local_customer')).toEqual([]);
});

it('shows an edit over the rest of the customer until it is confirmed', () => {
  downloadCustomers(db, { id: 'rossi', lastName: 'Rossi', note: 'old' });
  edit('new');
  expect(rossi()).toMatchObject({ lastName: 'Rossi', note: 'new', origin: 'server', pending: true });
  markSynced(db, 'customer', 'rossi', AT);
  expect(rossi()).toMatchObject({ note: 'old' });
});

it('keeps showing what the cloud refused, with whom it clashes, until something is accepted', () => {
  downloadCustomers(db, { id: 'rossi', note: 'old' });
  edit('new');
  markSynced(db, 'customer', 'rossi', AT);
  const conflicts = [{ id: 'bianchi', locationId: 'bar' }, { id: 'neri' }, { id: 7 }, null];
  markRefused(db, 'customer', 'rossi', 'customer_fiscal_duplicate', { conflicts });
  expect(rossi()).toMatchObject({
    note: 'new',
    refusedRule: 'customer_fiscal_duplicate',
    conflicts: [
      { id: 'bianchi', locationId: 'bar' },
      { id: 'neri', locationId: null },
    ],
  });
  expect(pruneSyncedCustomers(db, HERE)).toBe(0);
  edit('corrected');
  expect(rossi()).toMatchObject({ note: 'corrected', pending: true, refusedRule: 'customer_fiscal_duplicate' });
  markSynced(db, 'customer', 'rossi', AT);
  expect(rossi()).toMatchObject({ note: 'old', refusedRule: null });
});

it('lets go of edits only when the catalogue can take their place', () => {
  edit('new');
  expect(dropLocalCustomerEdits(db, 'rossi')).toBe(false);
  downloadCustomers(db, { id: 'rossi', note: 'old' });
  expect(dropLocalCustomerEdits(db, 'rossi')).toBe(true);
  expect(rossi()).toMatchObject({ note: 'old' });
});

it('reads what earlier tills stored', () => {
  downloadCustomers(db, { id: 'rossi', kind: 'lite' });
  for (const id of ['rossi', 'bianchi']) {
    db.run(
      `INSERT INTO local_customer (id, location_id, origin, fields, created_at, updated_at, refused_detail)
        VALUES (?, 'trattoria', 'import', 'unreadable', '', '', 'unreadable')`,
      [id],
    );
  }
  expect(rossi()).toMatchObject({ isLite: true, origin: 'device', note: null, conflicts: [] });
  expect(readCustomer(db, HERE, 'bianchi')).toMatchObject({ isLite: false });
});

it('changes one thing about a contact or an address and keeps the rest', () => {
  downloadContacts(db, { id: 'phone', firstName: 'Anna', phone: '347 1', receivesInvoices: true });
  const home = {
    street: 'Via Roma',
    houseNumber: '1',
    postalCode: '20121',
    city: 'Milano',
    province: 'MI',
    label: null,
  };
  downloadAddresses(db, { id: 'home', customerId: 'rossi', ...home });
  const here = { customerId: 'rossi', locationId: HERE, origin: 'server' } as const;
  upsertLocalContactFields(db, { ...here, id: 'phone', fields: { phone: null } });
  upsertLocalAddressFields(db, { ...here, id: 'home', fields: { houseNumber: '2' } });
  expect(readContactsOfCustomer(db, HERE, 'rossi')).toMatchObject([
    { firstName: 'Anna', phone: null, receivesInvoices: true, pending: true },
  ]);
  expect(readAllAddresses(db, HERE)).toMatchObject([{ ...home, houseNumber: '2', pending: true }]);
});

it("reads a customer's contacts beside one that is torn", () => {
  downloadContacts(db, { id: 'phone', customerId: 'rossi', phone: '347 1' }, { id: 'torn' });
  db.exec('DROP INDEX catalog_contact_customer');
  db.run(`UPDATE catalog_entity SET payload = '{"customerId' WHERE id = 'torn'`);
  expect(readContactsOfCustomer(db, HERE, 'rossi')).toMatchObject([{ phone: '347 1' }]);
});

const ADDRESS = { legalStreet: 'Via Roma', legalPostalCode: '20121', legalCity: 'Milano' };

it.each([
  { customer: { kind: 'fiscal', ...ADDRESS }, invoice: null, pick: null },
  { customer: { kind: 'fiscal' }, invoice: 'incomplete', pick: null },
  { customer: { kind: 'lite', ...ADDRESS }, invoice: 'lite', pick: 'lite' },
] as const)('$customer.kind: an invoice is held back by $invoice', ({ customer, invoice, pick }) => {
  downloadCustomers(db, { id: 'rossi', ...customer });
  expect([invoiceBlockOf(rossi()!), checkoutPickBlockOf(rossi()!)]).toEqual([invoice, pick]);
  expect(customerInvoiceReady(rossi())).toBe(invoice === null);
});
