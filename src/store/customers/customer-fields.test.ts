import { expect, it } from 'vitest';
import {
  canonicalTaxIds,
  changedCustomerFields,
  emptyCustomerFields,
  mergeIntoExisting,
  normalizeCustomerFields,
  withPrefixedVatNumber,
} from './customer-fields';
import { newCustomerFields } from './customer-form';

const ROSSI = {
  ...emptyCustomerFields(),
  firstName: 'Anna',
  lastName: 'Rossi',
  vatNumber: 'IT01234567890',
  note: 'vip',
};

it('takes blanks, and a country prefix without a number, for nothing', () => {
  const typed = { companyName: ' Bar Sport ', nickname: '  ', vatNumber: ' de ', id: 'x' };
  expect(normalizeCustomerFields(typed)).toEqual({ ...emptyCustomerFields(), companyName: 'Bar Sport' });
  expect(normalizeCustomerFields(newCustomerFields())).toEqual(emptyCustomerFields());
});

it.each([
  { edit: { vatNumber: '01234567890' }, changes: {} },
  { edit: { note: ' ', lastName: 'Rossi ' }, changes: { note: null } },
  { edit: { vatNumber: 'DE01234567890' }, changes: { vatNumber: 'DE01234567890' } },
])('an edit to $edit changes $changes', ({ edit, changes }) => {
  expect(changedCustomerFields(ROSSI, { ...ROSSI, ...edit })).toEqual(changes);
});

it.each([
  { typed: { companyName: 'Bar Sport' }, merged: { companyName: 'Bar Sport', firstName: null, lastName: null } },
  { typed: { vatNumber: 'IT', legalCity: 'Milano' }, merged: { legalCity: 'Milano' } },
])('typing $typed over a customer who exists changes $merged', ({ typed, merged }) => {
  expect(mergeIntoExisting({ ...ROSSI, id: 'rossi' }, typed)).toEqual({ ...ROSSI, id: 'rossi', ...merged });
});

it('lets a person take the place of a company', () => {
  const bar = { ...emptyCustomerFields(), companyName: 'Bar Sport', pecEmail: 'bar@pec.it' };
  expect(mergeIntoExisting(bar, { firstName: 'Ugo' })).toEqual({ ...bar, companyName: null, firstName: 'Ugo' });
});

it('keeps tax ids in one form, and adds a country only when asked', () => {
  const typed = {
    vatNumber: ' it 012.345-678/90',
    fiscalCode: 'rssmra80a01h501u ',
    sdiRecipientCode: 'abc1234',
    id: 'x',
  };
  expect(canonicalTaxIds(typed)).toEqual({
    vatNumber: 'IT01234567890',
    fiscalCode: 'RSSMRA80A01H501U',
    sdiRecipientCode: 'ABC1234',
    id: 'x',
  });
  expect(canonicalTaxIds({ vatNumber: '01234567890' }).vatNumber).toBe('01234567890');
  expect(withPrefixedVatNumber({ vatNumber: '01234567890' }).vatNumber).toBe('IT01234567890');
});
