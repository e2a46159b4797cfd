import { expect, test } from 'vitest';
import { contactDisplayName } from './contact-name';

const nobody = { denomination: null, firstName: ' ', lastName: null };
const company = { companyName: 'Bar Sport ', firstName: 'Ugo', lastName: 'Neri' };

test.each([
  [{ ...nobody, denomination: 'Cassa', lastName: 'Rossi' }, company, 'Cassa'],
  [{ ...nobody, lastName: ' Rossi' }, company, 'Rossi'],
  [nobody, company, 'Bar Sport'],
  [nobody, { ...company, companyName: '' }, 'Ugo Neri'],
  [nobody, { companyName: null, firstName: null, lastName: null }, ''],
])('%j of %j is shown as "%s"', (contact, customer, name) => {
  expect(contactDisplayName(contact, customer)).toBe(name);
});
