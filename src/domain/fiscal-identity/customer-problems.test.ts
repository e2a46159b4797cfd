import { expect, test } from 'vitest';
import { customerKindOf, customerSaveProblems, invoiceCustomerProblems, type StoredTaxIds } from './customer-problems';
import type { FiscalIdentity } from './fiscal-identity';

test.each<[FiscalIdentity, string[]]>([
  [{}, ['customer_type_missing']],
  [{ companyName: 'Bar', firstName: 'Anna' }, ['customer_type_conflict', 'first_name_requires_last_name']],
  [{ companyName: ' ', lastName: 'Bianchi' }, ['last_name_requires_first_name', 'customer_type_missing']],
  [{ firstName: 'Anna', lastName: 'Bianchi' }, []],
])('the names of %j', (customer, rules) => {
  expect(customerSaveProblems(customer).map(({ rule }) => rule)).toEqual(rules);
});

test.each<[FiscalIdentity, StoredTaxIds | null, string[]]>([
  [{ vatNumber: '12345678903' }, null, ['vat_number_prefix_required']],
  [{ vatNumber: '12345678903' }, { vatNumber: '123 456 789 03' }, []],
  [{ vatNumber: 'IT' }, null, []],
  [{ vatNumber: '-', fiscalCode: '-' }, null, ['vat_number_prefix_required', 'fiscal_code_invalid']],
  [{ vatNumber: 'IT1', fiscalCode: 'AB12' }, { vatNumber: null, fiscalCode: 'ab12' }, ['vat_number_invalid']],
  [{ fiscalCode: 'AB12', legalCountry: 'FR' }, null, []],
  [{ fiscalCode: 'A', legalCountry: 'FR' }, null, ['foreign_tax_id_invalid']],
])('the tax identifiers of %j over %j', (customer, stored, rules) => {
  expect(customerSaveProblems({ companyName: 'Bar', ...customer }, stored)).toEqual(rules.map((rule) => ({ rule })));
});

test('a legal address is whole or absent, and an invoice needs it', () => {
  const required = (field: string) => ({ rule: 'legal_field_required', field });
  const bar = { companyName: 'Bar' };
  expect(customerSaveProblems(bar)).toEqual([]);
  expect(invoiceCustomerProblems(bar)).toEqual(['legalStreet', 'legalPostalCode', 'legalCity'].map(required));
  expect(customerSaveProblems({ ...bar, legalStreet: 'Via Roma' })).toEqual(
    ['legalPostalCode', 'legalCity'].map(required),
  );
});

test.each([
  [{ vatNumber: ' it ', fiscalCode: ' ' }, 'lite'],
  [{ vatNumber: 'IT1' }, 'fiscal'],
  [{ fiscalCode: 'A' }, 'fiscal'],
])('%j is %s', (customer, kind) => {
  expect(customerKindOf(customer)).toBe(kind);
});
