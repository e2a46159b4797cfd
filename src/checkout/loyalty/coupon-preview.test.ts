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

it('names the year of a coupon that lasts into another', () => {
  const year = new Date().getFullYear();
  const factsUntil = (day: Date) =>
    couponPreview({ ...COUPON, discountKind: 'percent', expiresAt: day.toISOString() }, 100).facts;
  expect(factsUntil(new Date(year, 11, 31))).toMatch(/^Valido fino al 30\/12 · /);
  expect(factsUntil(new Date(year + 2, 0, 7))).toMatch(`Valido fino al 06/01/${year + 2} · `);
});
