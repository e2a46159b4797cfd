import { type AnswerOf, flag, listOf, number, numberOrNull, orNull, text, textOrNull, value } from '../../fields-of';
import type { LoyaltyDiscountKind } from '../../schema-enums';
import { graphql } from '../../graphql-executor';
import { operation } from '../../operation';
import { PosOrderFieldsFragment, type ServerOrder } from '../orders/orders';

export const PosCustomerLoyaltyDocument = operation<{ locationId: string; customerId: string }>(
  'query PosCustomerLoyalty($locationId: ID!, $customerId: ID!)',
)({
  customerLoyalty: orNull({ $: 'locationId: $locationId, customerId: $customerId', customerId: text, balance: number }),
});

export const PosAvailableRewardsDocument = operation<{ locationId: string; orderId: string }>(
  'query PosAvailableRewards($locationId: ID!, $orderId: ID!)',
)({
  availableRewards: listOf({
    $: 'locationId: $locationId, orderId: $orderId',
    affordable: flag,
    reward: { id: text, name: text, pointsCost: number },
  }),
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

const COUPON = {
  id: text,
  code: text,
  discountKind: value<LoyaltyDiscountKind>(),
  amountCents: numberOrNull,
  /** 1000 is 10 %. */
  percentBps: numberOrNull,
  startsAt: textOrNull,
  expiresAt: textOrNull,
  maxUses: numberOrNull,
  usedCount: number,
};
export interface ServerCoupon extends AnswerOf<typeof COUPON> {}

export const PosCouponsDocument = operation<{ businessId: string; search?: string }>(
  'query PosCoupons($businessId: ID!, $search: String)',
)({ coupons: listOf({ $: 'businessId: $businessId, search: $search', ...COUPON }) });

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
