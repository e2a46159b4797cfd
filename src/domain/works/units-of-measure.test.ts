import { expect, test } from 'vitest';
import { fitsUomDecimals, fitsUomDecimalsOrSaved, uomSymbol } from './units-of-measure';

test.each([
  ['1.500', 'kg', true],
  ['1.2345', 'kg', false],
  ['2.0', 'pz', true],
  ['2.5', 'pz', false],
  ['0.125', 'h', false],
  ['0.75', 'box', true],
  ['0.125', null, false],
])('%s fits %s: %s', (quantity, unit, fits) => {
  expect(fitsUomDecimals(quantity, unit)).toBe(fits);
});

test.each([
  ['1.25', 'pz', { quantity: '01.250', uom: 'pz' }, true],
  ['1.25', 'pz', { quantity: '1.250', uom: 'kg' }, false],
  ['1.25', 'pz', { quantity: null, uom: 'pz' }, false],
  ['1.255', null, { quantity: '1.255' }, true],
])('%s in %s beside a saved %o: %s', (quantity, unit, saved, fits) => {
  expect(fitsUomDecimalsOrSaved(quantity, unit, [saved])).toBe(fits);
});

test('a unit without a symbol is written as it is', () => {
  expect(['day', 'ml', 'box', null].map(uomSymbol)).toEqual(['gg', 'ml', 'box', null]);
});
