import { businessOf } from '../at-location';
import type { CloudModule } from '../cloud-module';

interface OfOrder {
  locationId: string;
  orderId: string;
}

export const loyaltyModule: CloudModule = {
  Query: {
    customerLoyalty: {
      needs: 'loyalty.read',
      resolve: ({ customerId }: { customerId: string }, { state }) => {
        const points = state.points.get(customerId);
        return points ? { customerId, balance: points.balance } : null;
      },
    },
    availableRewards: {
      needs: 'loyalty.read',
      resolve: ({ locationId, orderId }: OfOrder, context) => {
        const { state } = context;
        const balance = state.points.get(state.orders.get(orderId)?.customerId)?.balance ?? 0;
        return state.rewards
          .where('businessId', businessOf(context, { locationId }))
          .map((reward) => ({ reward, affordable: reward.pointsCost <= balance }));
      },
    },
    coupons: {
      needs: 'loyalty.till',
      resolve: ({ businessId, search }: { businessId: string; search?: string | null }, { state }) =>
        state.coupons
          .where('businessId', businessId)
          .filter(({ code }) => code.includes(search ?? ''))
          .map((coupon) => ({ ...coupon, usedCount: coupon.usedOnOrderIds.length })),
    },
  },
};
