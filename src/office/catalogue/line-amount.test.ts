import { expect, test } from 'vitest';
import { lineAmount } from './line-amount';

test('the side a price was entered on stays exact over the whole line', () => {
  expect(lineAmount({ grossCents: 122, netCents: 100 }, 1.5, 22)).toEqual({
    side: 'net',
    netCents: 150,
    vatCents: 33,
    grossCents: 183,
  });
  expect(lineAmount({ grossCents: 333, netCents: null }, 3, 22)).toEqual({
    side: 'gross',
    netCents: 819,
    vatCents: 180,
    grossCents: 999,
  });
  expect(() => lineAmount({ grossCents: null, netCents: null }, 1, 22)).toThrow(RangeError);
});
