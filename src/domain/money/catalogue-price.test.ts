import { expect, test } from 'vitest';
import { changedPrice, otherSideCents, type PriceEdit, type StoredPrice } from './catalogue-price';

const GROSS_800: StoredPrice = { grossCents: 800, netCents: null };
const NET_1000: StoredPrice = { grossCents: 1220, netCents: 1000 };
const WITHOUT_AMOUNT: StoredPrice = { grossCents: null, netCents: null };

test('the other side of a price', () => {
  expect(otherSideCents(1000, 'net', 22)).toBe(1220);
  expect(otherSideCents(1000, 'gross', 22)).toBe(820);
});

test.each<[current: StoredPrice | null, edit: PriceEdit, changed: boolean]>([
  [GROSS_800, { side: 'gross', cents: 800 }, false],
  [GROSS_800, { side: 'net', cents: 800 }, true],
  [NET_1000, { side: 'net', cents: 1000 }, false],
  [NET_1000, { side: 'gross', cents: 1220 }, true],
  [WITHOUT_AMOUNT, { side: 'gross', cents: 0 }, true],
  [null, { side: 'gross', cents: 0 }, true],
])('%j edited to %j', (current, edit, changed) => {
  expect(changedPrice(current, edit)).toEqual(changed ? edit : null);
});
