import { expect, test } from 'vitest';
import {
  normalizeVatNumber,
  sameVatNumber,
  validateVatNumber,
  vatNumberProblem,
  VAT_NUMBER_PLACEHOLDER,
} from './vat-number';

test.each([
  ['it 123.456', undefined, 'IT123456'],
  ['gr 12-34/5', undefined, 'EL12345'],
  ['AB12', 'IT', 'AB12'],
  ['123', ' de ', 'DE123'],
  ['123', 'GR', 'EL123'],
  ['123', 'Italia', '123'],
  ['123', null, '123'],
  ['  ', 'IT', ''],
])('%j of the country %j is kept as %j', (vatNumber, country, normalized) => {
  expect(normalizeVatNumber(vatNumber, country)).toBe(normalized);
});

const WELL_FORMED = `
  IT12345678903 ATU12345678 BE0123456789 BG123456789 BG1234567890 CY12345678X CZ12345678 CZ1234567890 DE123456789
  DK12345678 EE123456789 EL123456789 ESX1234567X ES12345678X FI12345678 FRXX123456789 HR12345678901 HU12345678
  IE1234567X IE1234567XX IE1+12345X LT123456789 LT123456789012 LU12345678 LV12345678901 MT12345678 NL123456789B01
  PL1234567890 PT123456789 RO12 RO1234567890 SE123456789001 SI12345678 SK1234567890 XI123456789 XIGD123 XIHA123
  US12345 CH1234567890123456789012345678`;

test('accepts the numbers of every country', () => {
  const refused = WELL_FORMED.trim()
    .split(/\s+/)
    .filter((vatNumber) => validateVatNumber(vatNumber));
  expect(refused).toEqual([]);
});

test.each([
  ['12345678903', 'vat_number_prefix_required'],
  ['', 'vat_number_prefix_required'],
  ['IT12345678904', 'vat_number_invalid'],
  ['IT1234567890', 'vat_number_invalid'],
  [VAT_NUMBER_PLACEHOLDER, 'vat_number_invalid'],
  ['BE2123456789', 'vat_number_invalid'],
  ['RO0123', 'vat_number_invalid'],
  ['SE123456789002', 'vat_number_invalid'],
  ['XI1234567890', 'vat_number_invalid'],
  ['LT1234567890123', 'vat_number_invalid'],
  ['US1', 'vat_number_invalid'],
  ['CH12345678901234567890123456789', 'vat_number_invalid'],
])('refuses %j', (vatNumber, rule) => {
  expect(validateVatNumber(vatNumber)).toBe(rule);
});

test.each<[string | null, string | null, boolean]>([
  ['IT12345678903', '123 456 789 03', true],
  ['DE123456789', '123456789', false],
  [null, '  ', true],
  [null, 'IT12345678903', false],
])('%j and %j are the same number: %s', (a, b, same) => {
  expect(sameVatNumber(a, b)).toBe(same);
});

test.each([
  ['', undefined, null],
  ['-', undefined, 'vat_number_prefix_required'],
  ['gr 12', undefined, 'vat_number_invalid'],
  ['gr 12', 'EL12', null],
  ['IT12', 'EL12', 'vat_number_invalid'],
])('%j typed over %j: %s', (vatNumber, stored, problem) => {
  expect(vatNumberProblem(vatNumber, stored)).toBe(problem);
});
