import { expect, test } from 'vitest';
import { allocateCents, centsForQuantity, formatCents } from './cents';

test.each<[total: number, weights: number[], shares: number[]]>([
  [100, [1, 1, 1], [34, 33, 33]],
  [-100, [1, 1, 1], [-34, -33, -33]],
  [10, [1, 2], [3, 7]],
  [7, [0, 0, 1], [0, 0, 7]],
  [0, [3, 4], [0, 0]],
  // Here the division gives a cent too many, which the total must not follow.
  [8_674_789_574_608_629, [4.609981475424529], [8_674_789_574_608_629]],
])('%d cents over %j', (total, weights, shares) => {
  expect(allocateCents(total, weights)).toEqual(shares);
});

test.each<[total: number, weights: number[], message: string]>([
  [2.5, [], 'totalCents must be an integer'],
  [1, [], 'weights must not be empty'],
  [1, [1, -1], 'weights must be >= 0'],
  [1, [1, Number.NaN], 'weights must be >= 0'],
  [1, [0, 0], 'total weight must be > 0'],
])('%d cents over %j are refused', (total, weights, message) => {
  expect(() => allocateCents(total, weights)).toThrow(new RangeError(message));
});

test.each([
  [1.5, 333, 500],
  [1.5, -333, -499],
  [0.25, 10, 3],
  // 1.005 × 100 is 100.49999999999999 in floating point.
  [1.005, 100, 101],
  [1e-7, 5_000_000, 1],
  [1.5e-7, 1, 0],
  [1e21, 3, 3e21],
])('%d units at %d cents cost %d', (quantity, unitPrice, cents) => {
  expect(centsForQuantity(quantity, unitPrice)).toBe(cents);
});

test('an impossible quantity or price has no amount', () => {
  expect(() => centsForQuantity(-1, 0.5)).toThrow(new RangeError('quantity must be a finite number >= 0'));
  expect(() => centsForQuantity(Infinity, 1)).toThrow(new RangeError('quantity must be a finite number >= 0'));
  expect(() => centsForQuantity(1, 0.5)).toThrow(new RangeError('unitPriceCents must be an integer'));
});

test.each([
  [123456, '€1234,56'],
  [0, '€0,00'],
  [-5, '\u2212€0,05'],
])('%d cents read %s', (cents, text) => {
  expect(formatCents(cents)).toBe(text);
});
