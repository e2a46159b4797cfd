/*
 * Exercises the discount rules from typed text to the split over VAT rates. The allocation cases
 * go through the whole path, so they cover the base, the rounding and the split together. The
 * later tests call the single steps directly to reach guards that an allocation would not show.
 */
import { expect, test } from 'vitest';
import {
  allocateOrderDiscount,
  discountFromPercent,
  parsePercentToBasisPoints,
  ratesOrphanedByChange,
  splitDiscountByRate,
  type DiscountLine,
  type DiscountRequest,
} from './order-discount';

/**
 * The price may be negative, which is how these tests write a discount that is already on the
 * order.
 */
const sold = (vatRate: number, cents: number, type?: DiscountLine['type']): DiscountLine => ({
  vatRate,
  unitPriceCents: BigInt(cents),
  quantity: 1,
  type,
});
const percent = (percentBasisPoints: number): DiscountRequest => ({ kind: 'percent', percentBasisPoints });
const amount = (cents: number): DiscountRequest => ({ kind: 'amount', amountCents: BigInt(cents) });

// With equal bases, 3 cents come to 1.5 each, and the odd one lands on the rate listed first. In
// the last case rate 10 nets to 0 and leaves the base, so rate 22 carries all 7 cents.
test.each<[name: string, lines: DiscountLine[], request: DiscountRequest, byRate: Record<number, bigint>]>([
  ['follows the sales', [sold(22, 1000), sold(10, 3000)], percent(1000), { 10: 300n, 22: 100n }],
  ['leaves the odd cent at the lower rate', [sold(22, 1001), sold(10, 1001)], amount(3), { 10: 2n, 22: 1n }],
  ['spares gift cards', [sold(10, 1000), sold(0, 2000, 'gift_card')], percent(1000), { 10: 100n }],
  ['spares a rate discounted away', [sold(10, 500), sold(10, -500), sold(22, 100)], amount(7), { 22: 7n }],
])('a discount %s', (_name, orderLines, request, byRate) => {
  // Integer-like keys of an object are enumerated in ascending order, so the expected shares stand
  // lowest rate first, as the result does.
  expect(allocateOrderDiscount({ orderLines, request })).toEqual({
    ok: true,
    totalCents: Object.values(byRate).reduce((sum, cents) => sum + cents),
    shares: Object.entries(byRate).map(([rate, amountCents]) => ({ vatRate: Number(rate), amountCents })),
  });
});

test('an order refuses a discount that it cannot carry', () => {
  const orderLines = [sold(10, 4000), sold(22, 1000)];
  const discount = (request: DiscountRequest, scopeLines?: DiscountLine[]) =>
    allocateOrderDiscount({ orderLines, scopeLines, request });
  // 1% of 49 cents is 0.49, which rounds to nothing.
  expect(allocateOrderDiscount({ orderLines: [sold(10, 49)], request: percent(100) })).toEqual({
    ok: false,
    reason: 'rounds_to_zero',
  });
  expect(discount(amount(5001))).toEqual({ ok: false, reason: 'exceeds_order_gross', totalCents: 5001n });
  // The order's 5000 could hold 1500, but the scope puts all of it on rate 22, where the order has
  // only 1000.
  expect(discount(amount(1500), [sold(22, 1000)])).toEqual({
    ok: false,
    reason: 'exceeds_rate_gross',
    vatRate: 22,
    amountCents: 1500n,
    capCents: 1000n,
  });
  // No line would carry it, so the guest must not be told that it was given.
  expect(discount(amount(500), [sold(0, 2000, 'gift_card')])).toEqual({ ok: false, reason: 'rounds_to_zero' });
});

test('a percent is exact and rounds halves up', () => {
  expect([1234n, 1235n, 1245n].map((base) => discountFromPercent(base, 1000))).toEqual([123n, 124n, 125n]);
  expect(discountFromPercent(100n, 50)).toBe(1n);
  // Both arguments are bad here, which fixes that the percent is checked before the base.
  expect(() => discountFromPercent(-1n, 0.5)).toThrow(new RangeError('percentBasisPoints must be an integer, got 0.5'));
  expect(() => discountFromPercent(-1n, 50)).toThrow(new RangeError('baseCents must be >= 0, got -1'));
});

// 2 ** 53 is the first whole number past the safe range.
test('amounts too wide for exact cents are refused, not rounded', () => {
  const wide = 2n ** 53n;
  expect(() => splitDiscountByRate(1n, new Map([[10, wide]]))).toThrow(
    new RangeError(`discount base for rate 10 is outside the safe integer range: ${wide}`),
  );
  expect(() => splitDiscountByRate(wide, new Map([[10, 1n]]))).toThrow(
    new RangeError(`totalDiscountCents is outside the safe integer range: ${wide}`),
  );
});

test('a change orphans a discount where it leaves more discount than sales', () => {
  const discount = sold(10, -600);
  // Rate 10 goes from 500 to -600 and is reported. In the next case it stood at -600 before the
  // change too, so the change is not to blame.
  expect(ratesOrphanedByChange([sold(22, 300), sold(10, 1100), discount], [sold(22, 300), discount])).toEqual([10]);
  expect(ratesOrphanedByChange([sold(22, 300), discount], [discount])).toEqual([]);
  // A gift card is no base for a discount, but it still covers one that is already there.
  expect(ratesOrphanedByChange([sold(10, 600), discount], [sold(10, 600, 'gift_card'), discount])).toEqual([]);
});

// One trailing percent sign is dropped, so "5%%" still holds one when it is parsed. "100,01" is a
// readable number, but its 10001 basis points exceed the limit.
test.each([
  ['10', 1000],
  [' 12,5 % ', 1250],
  ['.5', 50],
  ['100%', 10_000],
  ['0', null],
  ['100,01', null],
  ['1,234', null],
  ['1.2.3', null],
  ['%', null],
  ['5%%', null],
  ['-5', null],
])('the percent "%s"', (text, basisPoints) => {
  expect(parsePercentToBasisPoints(text)).toEqual(
    basisPoints === null ? { ok: false, rule: 'discount_invalid_percent' } : { ok: true, basisPoints },
  );
});
