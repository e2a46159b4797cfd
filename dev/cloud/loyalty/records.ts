import { Records } from '../records';

/** A customer's points; the id is the customer's. */
export interface PointsRecord {
  readonly id: string;
  readonly balance: number;
}

export interface RewardRecord {
  readonly id: string;
  readonly businessId: string;
  readonly name: string;
  readonly pointsCost: number;
  /** What it takes off the bill. */
  readonly amountCents: number;
}

export interface CouponRecord {
  readonly id: string;
  readonly businessId: string;
  readonly code: string;
  readonly discountKind: 'amount' | 'percent';
  readonly amountCents: number | null;
  /** Basis points. */
  readonly percentBps: number | null;
  readonly startsAt: string | null;
  readonly expiresAt: string | null;
  readonly maxUses: number | null;
  readonly usedOnOrderIds: readonly string[];
}

export const loyaltyRecords = () => ({
  points: new Records<PointsRecord>(),
  rewards: new Records<RewardRecord>(),
  coupons: new Records<CouponRecord>(),
});
