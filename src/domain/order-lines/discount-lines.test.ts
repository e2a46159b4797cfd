import { expect, test } from 'vitest';
import { aggregateDiscountLines, toDiscountLines } from './discount-lines';

test('live discount lines show as one row, whatever else a newer cloud has put into the order', () => {
  const lines = toDiscountLines([
    { id: 'd1', type: 'discount', status: 'new', unitPriceCents: -300, quantity: 1 },
    { id: 'd2', type: 'discount', status: 'new', unitPriceCents: -120n, quantity: 1 },
    { id: 'd3', type: 'discount', status: 'deleted', unitPriceCents: -50, quantity: 1 },
    { id: 'dish', type: 'standard', status: 'new', unitPriceCents: 900, quantity: 1 },
    { id: 'd4', type: 'discount', status: 'parked', unitPriceCents: -70, quantity: 1 },
    { id: 'tip', type: 'tip', status: 'new', quantity: 1 },
  ]);
  expect(lines.map((line) => line.id)).toEqual(['d1', 'd2', 'd3', 'dish']);
  expect(aggregateDiscountLines(lines)).toEqual({ signedAmountCents: -420n, itemIds: ['d1', 'd2'], lineCount: 2 });
  expect(aggregateDiscountLines(lines.slice(2))).toBeNull();
});
