import { beforeEach, describe, expect, it } from 'vitest';
import type { LocalDb } from '../../local-db';
import { newTillDb } from '../../orders/order-fixtures';
import { upsertLocalContactFields } from '../contacts';
import { markRefused } from '../copy-marks';
import { downloadContacts, downloadCustomers } from '../customer-fixtures';
import type { CustomerFields } from '../customer-fields';
import { upsertLocalCustomerFields } from '../customers';
import { customerBrowseView } from './browse-customers';
import { customerListViewWithContacts, findCustomerByPhone } from './contact-search';
import { customerListView } from './customer-search';
import { duplicateCustomerOf, findCustomerByTaxId } from './find-by-tax-id';

const HERE = 'trattoria';

let db: LocalDb;
beforeEach(() => void (db = newTillDb()));

const edit = (id: string, fields: Partial<CustomerFields>) =>
  upsertLocalCustomerFields(db, { id, locationId: HERE, origin: 'server', kind: 'fiscal', fields });
const idsOf = (view: { rows: readonly { id: string }[] }) => view.rows.map(({ id }) => id);

describe('a typed text', () => {
  beforeEach(() => {
    downloadCustomers(
      db,
      { id: 'roma', companyName: 'CAFFÈ ROMA' },
      { id: 'anna', firstName: 'Anna', lastName: 'Rossi', legalCity: 'Genova' },
      { id: 'ugo', firstName: 'Ugo', lastName: 'Rossi' },
      { id: 'sconto', nickname: '100% Bar' },
    );
    edit('ugo', { lastName: 'Neri' });
    edit('new', { companyName: 'TÈ E CAFFÈ' });
    downloadContacts(
      db,
      { id: 'a', customerId: 'ugo', phone: '347 1234567' },
      { id: 'b', customerId: 'anna', firstName: 'Sara', phone: '0039 02 123 456' },
      { id: 'c', customerId: 'unknown', denomination: 'Sara e Figli' },
    );
  });

  it.each([
    { text: 'caffè', found: ['roma', 'new'] },
    { text: 'tè e', found: ['new'] },
    { text: ' ROSSI ', found: ['anna'] },
    { text: 'neri', found: ['ugo'] },
    { text: '0% b', found: ['sconto'] },
    { text: '_o', found: [] },
    { text: 'sara', found: ['anna'] },
    { text: '+39 347 1234567', found: ['ugo'] },
    { text: '02123456', found: ['anna'] },
    { text: '347', found: [] },
  ])('$text finds $found', ({ text, found }) => {
    expect(idsOf(customerListViewWithContacts(db, HERE, text))).toEqual(found);
  });

  it('needs two characters', () => {
    for (const search of [customerListView, customerListViewWithContacts]) {
      expect(search(db, HERE, ' r ')).toEqual({ rows: [], needsQuery: true, truncatedCount: 0 });
    }
  });
});

it('shows sixty, and says that there are more', () => {
  downloadCustomers(db, ...Array.from({ length: 120 }, (_, n) => ({ id: `c${n}`, companyName: `Bar ${n}` })));
  const found = customerListView(db, HERE, 'bar');
  expect(found.rows).toHaveLength(60);
  expect(found.truncatedCount).toBeGreaterThan(0);
});

it('pages through all customers by name, with what was edited here in its new place', () => {
  downloadCustomers(
    db,
    { id: '1', companyName: 'Alfa' },
    { id: '2', companyName: 'beta' },
    { id: '3', nickname: 'Gamma' },
  );
  edit('1', { companyName: 'Zeta' });
  edit('4', { companyName: 'Delta' });
  const first = customerBrowseView(db, HERE, 2);
  expect([idsOf(first), first.hasMore]).toEqual([['2', '4'], true]);
  const all = customerBrowseView(db, HERE, 4);
  expect([idsOf(all), all.hasMore]).toEqual([['2', '4', '3', '1'], false]);
});

describe('a tax id', () => {
  const address = { legalStreet: 'Via Roma', legalPostalCode: '20121', legalCity: 'Milano' };

  it('finds the customer however it was written, first one who can get an invoice', () => {
    downloadCustomers(
      db,
      { id: 'refused', companyName: 'A', vatNumber: 'IT01234567890', ...address },
      { id: 'incomplete', companyName: 'B', vatNumber: '012 345 678 90' },
      { id: 'ready', companyName: 'C', fiscalCode: 'rssmra80a01h501u', vatNumber: 'it01234567890', ...address },
    );
    edit('refused', { note: 'x' });
    markRefused(db, 'customer', 'refused', 'customer_fiscal_duplicate');
    const found = (vatNumber: string | null, fiscalCode: string | null) =>
      findCustomerByTaxId(db, HERE, { vatNumber, fiscalCode })?.id;
    expect(found('01234567890', null)).toBe('ready');
    expect(found(null, 'RSSMRA80A01H501U')).toBe('ready');
    expect(found(' ', null)).toBeUndefined();
    edit('ready', { vatNumber: null });
    expect(found('01234567890', null)).toBe('refused');
  });

  it('is no number while it is only a country', () => {
    downloadCustomers(db, { id: 'bad', companyName: 'A', vatNumber: 'IT' });
    expect(duplicateCustomerOf(db, HERE, { vatNumber: 'IT', fiscalCode: ' ' })).toBeNull();
  });
});

it('knows who is calling by the number as it stands now', () => {
  downloadCustomers(db, { id: 'bar', companyName: 'Bar Sport' });
  downloadContacts(
    db,
    { id: 'a', customerId: 'unknown', phone: '3471234567' },
    { id: 'b', customerId: 'bar', phone: '347-123 45 67' },
  );
  const caller = (number: string) => findCustomerByPhone(db, HERE, number);
  expect(caller('+39 347 1234567')).toEqual({
    customerId: 'bar',
    contactId: 'b',
    displayName: 'Bar Sport',
    phone: '347-123 45 67',
  });
  const here = { customerId: 'bar', locationId: HERE, origin: 'server' } as const;
  upsertLocalContactFields(db, { ...here, id: 'b', fields: { phone: '02 999' } });
  expect([caller('3471234567'), caller('02999')?.contactId, caller('anonimo')]).toEqual([null, 'b', null]);
});
