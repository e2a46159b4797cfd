/*
 * Checks the totals of lines and orders, and the count of lines that the next send takes to the
 * kitchen. One shared order mixes live, deleted and stray lines, so that each exclusion would show
 * up in the sums.
 */
import { expect, test } from 'vitest';
import { newKitchenLineCount, type OrderItemType } from './order-item';
import { computeLineTotal, computeLineTotals, computeOrderTotals, type TotalsItem } from './order-totals';

const item = (id: string, unitPrice: number, fields: Partial<TotalsItem> = {}): TotalsItem => ({
  id,
  parentOrderItemId: null,
  type: 'standard',
  status: 'new',
  unitPriceCents: BigInt(unitPrice),
  quantity: 1,
  ...fields,
});

/**
 * The two extras at the end of the dishes are live themselves, but one hangs on a deleted dish and
 * the other on a dish that is not in the list.
 */
const ORDER = [
  item('pizza', 800, { quantity: 2 }),
  item('buffalo', 100, { parentOrderItemId: 'pizza', quantity: 2 }),
  item('removed-extra', 200, { parentOrderItemId: 'pizza', status: 'deleted' }),
  item('removed-dish', 900, { status: 'deleted' }),
  item('extra-of-removed-dish', 50, { parentOrderItemId: 'removed-dish' }),
  item('extra-without-dish', 70, { parentOrderItemId: 'elsewhere' }),
  item('cover', 200, { type: 'cover', quantity: 3 }),
  item('discount', -500, { type: 'discount' }),
];

test('an order adds up its live dishes with their live modifiers', () => {
  // The pizza makes 1600 + 200 = 1800. Covers add 600 and the discount takes 500, which gives
  // 1900.
  expect(computeOrderTotals(ORDER)).toEqual({ subtotalCents: 1800n, totalCents: 1900n });
  expect(computeOrderTotals([])).toEqual({ subtotalCents: 0n, totalCents: 0n });
});

test('every line has its total, a removed dish too', () => {
  const totals = computeLineTotals(ORDER);
  expect(totals.get('pizza')).toBe(1800n);
  // Deletion leaves out modifiers, not the line asked for: 900 + 50.
  expect(totals.get('removed-dish')).toBe(950n);
  expect([...totals]).toEqual(ORDER.map((line) => [line.id, computeLineTotal(line, ORDER)]));
});

test('half a dish has no total', () => {
  // BigInt() throws a RangeError for a number with a fraction.
  expect(() => computeOrderTotals([item('pizza', 800, { quantity: 1.5 })])).toThrow(RangeError);
});

test('the next send takes new dishes and covers', () => {
  const ofType = (type: OrderItemType) => ({ type, status: 'new' as const });
  const lines = (['standard', 'cover', 'free', 'discount', 'course', 'delivery_fee', 'gift_card'] as const).map(ofType);
  // Standard, cover and free count. Below, one line has already been sent and the other is a
  // modifier, which is not counted by itself.
  expect(newKitchenLineCount(lines)).toBe(3);
  expect(
    newKitchenLineCount([
      { type: 'standard', status: 'fired' },
      { type: 'standard', status: 'new', parentOrderItemId: 'pizza' },
    ]),
  ).toBe(0);
});
