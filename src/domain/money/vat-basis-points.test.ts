import { expect, test } from 'vitest';
import { basisPointsToOrderItemVatRate, orderVatRateLabel } from './vat-basis-points';

test('only whole percents fit an order line', () => {
  expect([0, 2200, 10_000].map(basisPointsToOrderItemVatRate)).toEqual([0, 22, 100]);
  for (const basisPoints of [550, -100, 10_100, Number.NaN]) {
    expect(() => basisPointsToOrderItemVatRate(basisPoints)).toThrow(
      new RangeError(`Not representable as order_item.vat_rate: ${basisPoints} bp`),
    );
  }
});

test('a rate reads as a percent', () => {
  expect([2200, 550].map(orderVatRateLabel)).toEqual(['22%', '5.5%']);
});
