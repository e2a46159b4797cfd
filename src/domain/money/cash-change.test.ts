import { expect, test } from 'vitest';
import { computeCashChange, sumCashReceived } from './cash-change';

test('change, shortfall, and nothing received yet', () => {
  const received = sumCashReceived({ 2000: 2, 50: 3 });
  expect(computeCashChange(3870, received)).toBe(280);
  expect(computeCashChange(3870, 2000)).toBe(-1870);
  expect(computeCashChange(3870, sumCashReceived({}))).toBe(0);
});
