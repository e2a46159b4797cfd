import { expect, test } from 'vitest';
import {
  changedPrice,
  lineAmount,
  otherSideCents,
  resolvePriceWrite,
  type PriceEdit,
  type PriceWriteRequest,
  type StoredPrice,
} from './catalogue-price';

const GROSS_800: StoredPrice = { grossCents: 800, netCents: null };
const NET_1000: StoredPrice = { grossCents: 1220, netCents: 1000 };
const WITHOUT_AMOUNT: StoredPrice = { grossCents: null, netCents: null };

test('the side a price was entered on stays exact over the whole line', () => {
  expect(lineAmount({ grossCents: 122, netCents: 100 }, 1.5, 22)).toEqual({
    side: 'net',
    netCents: 150,
    vatCents: 33,
    grossCents: 183,
  });
  expect(lineAmount({ grossCents: 333, netCents: null }, 3, 22)).toEqual({
    side: 'gross',
    netCents: 819,
    vatCents: 180,
    grossCents: 999,
  });
  expect(() => lineAmount(WITHOUT_AMOUNT, 1, 22)).toThrow(RangeError);
});

test('the other side of a price', () => {
  expect(otherSideCents(1000, 'net', 22)).toBe(1220);
  expect(otherSideCents(1000, 'gross', 22)).toBe(820);
});

test.each<[request: PriceWriteRequest, current: StoredPrice | null, stored: StoredPrice | string]>([
  [{ netCents: 1000, grossCents: 1220 }, null, 'price_amount_ambiguous'],
  [{ netCents: 1000 }, GROSS_800, NET_1000],
  [{ grossCents: 800 }, NET_1000, GROSS_800],
  [{ legacyCents: 800 }, null, GROSS_800],
  [{ legacyCents: 800 }, WITHOUT_AMOUNT, GROSS_800],
  [{ legacyCents: 1220 }, NET_1000, NET_1000],
  [{ legacyCents: 1300 }, NET_1000, 'price_is_net'],
  [{}, GROSS_800, GROSS_800],
  // The rate has changed since the price was stored.
  [{}, { grossCents: 1100, netCents: 1000 }, NET_1000],
  [{}, null, 'price_amount_required'],
  [{}, WITHOUT_AMOUNT, 'price_amount_required'],
])('writing %j over %j', (request, current, stored) => {
  expect(resolvePriceWrite(request, current, 22)).toEqual(
    typeof stored === 'string' ? { ok: false, rule: stored } : { ok: true, ...stored },
  );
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
