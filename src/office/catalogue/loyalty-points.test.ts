import { expect, test } from 'vitest';
import { pointsForSpend } from './loyalty-points';

test('a point for each whole euro spent', () => {
  expect([1999, 99, 0, -500].map(pointsForSpend)).toEqual([19, 0, 0, 0]);
  expect(() => pointsForSpend(0.5)).toThrow(new RangeError('spendCents must be a safe integer'));
});
