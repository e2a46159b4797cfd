import { expect, test } from 'vitest';
import type { QuoteLine } from './quote';
import { quoteTotals } from './quote-totals';

const line = (unitNetCents: number, vatRate: number, fields: Partial<QuoteLine> = {}) => ({
  quantity: 1,
  unitNetCents,
  vatRate,
  natura: null,
  billingMode: 'fixed_price' as const,
  ...fields,
});

const LINES = [
  line(1000, 0, { natura: 'N4' }),
  line(500, 0, { natura: 'N2.2' }),
  line(5, 1000),
  line(5, 1000, { natura: '' }),
  line(333, 2200, { quantity: 1.5 }),
  line(333, 2200, { quantity: 1.5, billingMode: 'time_and_materials' }),
];

test('each line is rounded on its own, the VAT once for each rate', () => {
  expect(quoteTotals(LINES)).toEqual({
    buckets: [
      { vatRate: 2200, natura: null, netCents: 1000, vatCents: 220 },
      { vatRate: 1000, natura: null, netCents: 10, vatCents: 1 },
      { vatRate: 0, natura: 'N2.2', netCents: 500, vatCents: 0 },
      { vatRate: 0, natura: 'N4', netCents: 1000, vatCents: 0 },
    ],
    netCents: 2510,
    vatCents: 221,
    grossCents: 2731,
  });
  expect(quoteTotals(LINES, 'time_and_materials').grossCents).toBe(610);
});

test('a total that no number holds exactly is refused', () => {
  const lines = [line(Number.MAX_SAFE_INTEGER, 0), line(Number.MAX_SAFE_INTEGER, 0, { natura: 'N4' })];
  expect(() => quoteTotals(lines)).toThrow(new RangeError('grossCents must be an integer'));
});
