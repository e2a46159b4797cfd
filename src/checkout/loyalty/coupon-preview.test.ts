import { expect, it } from 'vitest';
import { couponPreview } from './coupon-preview';

const COUPON = { amountCents: null, percentBps: null, expiresAt: null, maxUses: null, usedCount: 3 };

it.each([
  [{ discountKind: 'percent', percentBps: 1250 }, 2345, '12,5% sul conto', 293],
  [{ discountKind: 'percent', percentBps: 1000 }, 2345, '10% sul conto', 235],
  [{ discountKind: 'amount', amountCents: 5000 }, 3000, '€50,00 sul conto', 3000],
] as const)('shows what %j takes off %i cents', (facts, totalCents, kind, discountCents) => {
  const preview = couponPreview({ ...COUPON, ...facts }, totalCents);
  expect(preview).toEqual({ kind, discountCents, facts: 'usato 3 volte' });
});
