/*
 * Supplies fixed loyalty points, rewards, coupons, vouchers, gift cards and presence codes for
 * trying out discounts at the till. The cases differ in expiry or in what is left to spend. Points
 * refer to customers by the ids that the guests are given, so both have to change together.
 */
import type { CouponRecord, PointsRecord, RewardRecord } from '../loyalty/records';
import type { GiftCardRecord, PresenceCodeRecord, VoucherRecord } from '../vouchers/records';

/**
 * In UTC; in Rome, an hour ahead in winter, this is the last second of the year.
 */
const EXPIRED = '2025-12-31T22:59:59.000Z';
const VALID = '2030-12-31T22:59:59.000Z';

/** What guests pay less with, one of each kind that works and one that no longer does. */
export function promotionsOf(businessId: string, locationIds: readonly string[]) {
  // 240 points are enough for either reward, 30 for the coffee at 20 but not for the dessert at
  // 100.
  const points: PointsRecord[] = [
    { id: 'cliente-1', balance: 240 },
    { id: 'cliente-3', balance: 30 },
  ];
  const rewards: RewardRecord[] = [
    { id: 'premio-caffe', businessId, name: 'Un caffè', pointsCost: 20, amountCents: 130 },
    { id: 'premio-dolce', businessId, name: 'Un dolce', pointsCost: 100, amountCents: 600 },
  ];
  // Common defaults, spread first so that a coupon can override them. A percentage is in basis
  // points, 1000 being 10 percent.
  const coupon = { businessId, percentBps: null, startsAt: null, maxUses: null, usedOnOrderIds: [] };
  const coupons: CouponRecord[] = [
    { ...coupon, id: 'c-1', code: 'BENVENUTO', discountKind: 'amount', amountCents: 500, expiresAt: VALID },
    {
      ...coupon,
      id: 'c-2',
      code: 'ESTATE25',
      discountKind: 'percent',
      amountCents: null,
      percentBps: 1000,
      expiresAt: EXPIRED,
    },
  ];
  const voucher = { programName: 'Buono pranzo Porto', locationIds, revoked: false, redemption: null };
  const vouchers: VoucherRecord[] = [
    { ...voucher, id: 'PRANZ0000001', salePosition: 1, saleCount: 10, expiresAt: VALID },
    { ...voucher, id: 'PRANZ0000003', salePosition: 3, saleCount: 10, expiresAt: VALID },
    { ...voucher, id: 'PRANZ0000002', salePosition: 2, saleCount: 10, expiresAt: EXPIRED },
  ];
  // One card with plenty on it, one used up, and one whose 150 cents cover little more than a
  // coffee.
  const giftCards: GiftCardRecord[] = [
    { id: 'REGA00000001', locationIds, balanceCents: 5000, expiresAt: VALID, revoked: false },
    { id: 'REGA00000002', locationIds, balanceCents: 0, expiresAt: VALID, revoked: false },
    { id: 'REGA00000003', locationIds, balanceCents: 150, expiresAt: VALID, revoked: false },
  ];
  const presenceCodes: PresenceCodeRecord[] = [{ id: 'MENSA-PORTO-17', locationIds: ['porto'], usedOn: null }];
  return { points, rewards, coupons, vouchers, giftCards, presenceCodes };
}
