import { expect, test } from 'vitest';
import { FISCAL_CODE_PLACEHOLDER, fiscalCodeProblemOf, validateFiscalCode } from './fiscal-code';

test.each([
  ['a person', 'MRTMTT25D09F205Z'],
  ['a person, typed by hand', 'mrt.mtt 25d09 f205z'],
  ['letters in place of digits', 'RSSMRAULALMHRLMD'],
  ['a company', '12345678903'],
  ['the hint', FISCAL_CODE_PLACEHOLDER],
])('accepts %s', (_name, fiscalCode) => {
  expect(validateFiscalCode(fiscalCode)).toBeNull();
});

test.each([
  ['another check letter', 'MRTMTT25D09F205A'],
  ['no such month', 'MRTMTT25F09F205Z'],
  ['a company with another check digit', '12345678904'],
  ['a VAT number', 'IT12345678903'],
  ['nothing', ''],
])('refuses %s', (_name, fiscalCode) => {
  expect(validateFiscalCode(fiscalCode)).toBe('fiscal_code_invalid');
});

test.each([
  ['AB 12', undefined, 'IT', 'fiscal_code_invalid'],
  ['AB 12', 'ab12', 'IT', null],
  ['AB 12', null, 'FR', null],
  ['A', undefined, 'FR', 'foreign_tax_id_invalid'],
  [' ', undefined, 'IT', null],
])('%j typed over %j in %s: %s', (fiscalCode, stored, country, problem) => {
  expect(fiscalCodeProblemOf(fiscalCode, stored, country)).toBe(problem);
});
