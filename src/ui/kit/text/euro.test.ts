import { expect, test } from 'vitest';
import { formatEuro } from './euro';

test.each([
  [0, '€ 0,00'],
  [5, '€ 0,05'],
  [100_000, '€ 1.000,00'],
  [123_456, '€ 1.234,56'],
  [100_000_000, '€ 1.000.000,00'],
  [-1999, '−€ 19,99'],
])('%i cents read %s', (cents, text) => {
  expect(formatEuro(cents)).toBe(text);
});
