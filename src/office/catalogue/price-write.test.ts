import { expect, test } from 'vitest';
import type { StoredPrice } from '../../domain/money/catalogue-price';
import { resolvePriceWrite, type PriceWriteRequest } from './price-write';

const GROSS_800: StoredPrice = { grossCents: 800, netCents: null };
const NET_1000: StoredPrice = { grossCents: 1220, netCents: 1000 };
const WITHOUT_AMOUNT: StoredPrice = { grossCents: null, netCents: null };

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
