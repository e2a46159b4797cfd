import { expect, test } from 'vitest';
import { lineQuantityLabel, parseQuantity, quantityText, uomDecimalsProblem } from './quantities';

test.each([
  ['1,5', '1.5'],
  [' 2 ', '2'],
  ['3,125', '3.125'],
  ['3,1250', null],
  ['0,000', null],
  ['1,5,0', null],
  ['1.234,5', null],
  ['2,', null],
  ['-1', null],
])('«%s» is typed for %s', (typed, quantity) => {
  expect(parseQuantity(typed)).toBe(quantity);
});

test('stored quantities are read without their zeros', () => {
  expect(['10.000', '0.25', null, 'molti'].map(quantityText)).toEqual(['10', '0,25', '', '']);
});

test('a quantity with more decimals than its unit knows says how many it may have', () => {
  expect(uomDecimalsProblem('1.50', 'h')).toBeNull();
  expect(uomDecimalsProblem('1.5', 'pz')).toBe('In questa unità la quantità è un numero intero.');
  expect(uomDecimalsProblem('1.255', null)).toBe('In questa unità la quantità ha al massimo 2 decimali.');
});

test.each([
  ['1', '1.50', 'h', '1,5 h'],
  ['2.500', null, 'm', '2,5 m'],
  ['1.00', null, 'trip', '1 viaggio'],
  ['2', null, 'trip', '2 viaggi'],
  ['12', null, 'barile', '12 barile'],
  ['3', null, null, '3'],
  [null, null, 'h', ''],
])('a line of %s, resolved to %s, in %s reads «%s»', (quantity, resolvedQuantity, uom, label) => {
  expect(lineQuantityLabel({ quantity, resolvedQuantity, uom })).toBe(label);
});
