import { expect, it } from 'vitest';
import { emptyCustomerFields } from './customer-fields';
import { customerFormShape, missingCustomerFields, vatNumberKeyboard } from './customer-form';
import { customerLabel } from './customer-label';

it.each([
  { customer: { companyName: 'Anna Rossi', vatNumber: 'IT' }, isNew: false, kind: 'person', byDenomination: true },
  { customer: { companyName: 'Anna Rossi', vatNumber: 'IT' }, isNew: true, kind: 'company', byDenomination: false },
  {
    customer: { companyName: 'Bar', vatNumber: 'IT01234567890' },
    isNew: false,
    kind: 'company',
    byDenomination: false,
  },
  { customer: { lastName: 'Rossi' }, isNew: false, kind: 'person', byDenomination: false },
  { customer: {}, isNew: true, kind: 'company', byDenomination: false },
])('shows $customer (new: $isNew) as a $kind', ({ customer, isNew, kind, byDenomination }) => {
  expect(customerFormShape(customer, { isNew })).toEqual({ kind, byDenomination });
});

const LONG = 'B'.repeat(100);
const COMPANY = { ...emptyCustomerFields(), companyName: LONG, vatNumber: 'IT00000000001' };

it.each([
  { title: 'nothing typed', customer: {}, stored: null, rules: ['customer_type_missing'] },
  { title: 'a new company', customer: COMPANY, stored: null, rules: ['vat_number_invalid', 'sdi_text_too_long'] },
  { title: 'a company that has been so all along', customer: { ...COMPANY, note: 'x' }, stored: COMPANY, rules: [] },
  { title: 'a long name that gets no invoices', customer: { companyName: LONG }, stored: null, rules: [] },
])('$title is kept from being saved by $rules', ({ customer, stored, rules }) => {
  expect(missingCustomerFields(customer, stored).map(({ rule }) => rule)).toEqual(rules);
});

it.each([
  [{ companyName: ' Bar Sport', lastName: 'Rossi' }, 'Bar Sport'],
  [{ firstName: ' Anna ', nickname: 'Nini' }, 'Anna'],
  [{ lastName: ' ', nickname: 'Nini' }, 'Nini'],
  [{}, 'nobody'],
])('%j is called %s', (customer, label) => {
  expect(customerLabel(customer, 'nobody')).toBe(label);
});

it('offers digits for Italian VAT numbers only', () => {
  expect([' it01', 'DE1', null].map(vatNumberKeyboard)).toEqual(['number-pad', 'default', 'default']);
});
