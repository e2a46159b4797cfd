import { expect, test } from 'vitest';
import { rateBlockVatCents, vatBreakdownFromGross, vatFromNet } from './vat';

test.each([
  [1220, 22, 1000, 220],
  [1000, 22, 820, 180],
  [-1000, 22, -820, -180],
  [1, 100, 1, 0],
  [-1, 100, 0, -1],
  [1055, 5.5, 1000, 55],
  [999, 0, 999, 0],
])('%d gross at %d%%', (grossCents, rate, netCents, vatCents) => {
  expect(vatBreakdownFromGross(grossCents, rate)).toEqual({ netCents, vatCents });
});

test.each([
  [820, 22, 180],
  [5, 10, 1],
  [-5, 10, 0],
])('%d net at %d%%', (netCents, rate, vatCents) => {
  expect(vatFromNet(netCents, rate)).toBe(vatCents);
});

test('a wrong amount or rate is refused, never computed with', () => {
  expect(() => vatBreakdownFromGross(0.5, -1)).toThrow(new RangeError('grossCents must be an integer'));
  expect(() => vatFromNet(2 ** 53, 22)).toThrow(new RangeError('netCents must be an integer'));
  for (const rate of [-1, Number.NaN, Infinity]) {
    expect(() => vatFromNet(100, rate)).toThrow(new RangeError('vatRatePercent must be >= 0'));
  }
});

test('the VAT of a rate completes its gross, as long as the gross fits the taxable amount', () => {
  expect(rateBlockVatCents({ grossCents: 8, taxableCents: 7 }, 22)).toBe(1);
  expect(rateBlockVatCents({ grossCents: null, taxableCents: 7 }, 22)).toBe(2);
  expect(rateBlockVatCents({ grossCents: 9, taxableCents: 8 }, 22)).toBe(2);
});
