import type { LoyaltyDiscountKind } from '../../schema-enums';
import { graphql } from '../../graphql-executor';
import { operation } from '../../operation';
import { PosOrderFieldsFragment } from '../orders/orders';
import type { ServerOrder } from '../orders/orders';

export const PosCustomerLoyaltyDocument = operation<
  { customerLoyalty: { customerId: string; balance: number } | null },
  { locationId: string; customerId: string }
>('query PosCustomerLoyalty($locationId: ID!, $customerId: ID!)', {
  customerLoyalty: { $: 'locationId: $locationId, customerId: $customerId', customerId: true, balance: true },
});

export interface AvailableReward {
  affordable: boolean;
  reward: { id: string; name: string; pointsCost: number };
}

export const PosAvailableRewardsDocument = operation<
  { availableRewards: AvailableReward[] },
  { locationId: string; orderId: string }
>('query PosAvailableRewards($locationId: ID!, $orderId: ID!)', {
  availableRewards: {
    $: 'locationId: $locationId, orderId: $orderId',
    affordable: true,
    reward: { id: true, name: true, pointsCost: true },
  },
});

export interface RedeemRewardInput {
  locationId: string;
  orderId: string;
  rewardId: string;
}

export const PosRedeemRewardDocument = graphql<{ redeemReward: ServerOrder }, { input: RedeemRewardInput }>(
  `
    mutation PosRedeemReward($input: RedeemRewardInput!) {
      redeemReward(input: $input) {
        ...PosOrderFields
      }
    }
  `,
  [PosOrderFieldsFragment],
);

export interface ServerCoupon {
  id: string;
  code: string;
  discountKind: LoyaltyDiscountKind;
  amountCents: number | null;
  /** 1000 is 10 %. */
  percentBps: number | null;
  startsAt: string | null;
  expiresAt: string | null;
  maxUses: number | null;
  usedCount: number;
}

export const PosCouponsDocument = operation<{ coupons: ServerCoupon[] }, { businessId: string; search?: string }>(
  'query PosCoupons($businessId: ID!, $search: String)',
  {
    coupons: {
      $: 'businessId: $businessId, search: $search',
      id: true,
      code: true,
      discountKind: true,
      amountCents: true,
      percentBps: true,
      startsAt: true,
      expiresAt: true,
      maxUses: true,
      usedCount: true,
    },
  },
);

export interface ApplyCouponInput {
  locationId: string;
  orderId: string;
  code: string;
}

export const PosApplyCouponDocument = graphql<{ applyCoupon: ServerOrder }, { input: ApplyCouponInput }>(
  `
    mutation PosApplyCoupon($input: ApplyCouponInput!) {
      applyCoupon(input: $input) {
        ...PosOrderFields
      }
    }
  `,
  [PosOrderFieldsFragment],
);
