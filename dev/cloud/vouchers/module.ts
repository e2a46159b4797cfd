/*
 * Joins the voucher functions to the queries and mutations of the cloud, with the right that each
 * one needs. Records become answers here: a gift card gains its status, and a voucher shrinks to
 * its redemption view.
 */
import type { CloudModule } from '../cloud-module';
import { giftCardWith, statusOf } from './gift-card';
import { redeemLegacyPresence } from './legacy-presence';
import { redeemVoucher, redemptionView, reverseRedemption } from './meal-vouchers';

interface ByCode {
  locationId: string;
  code: string;
}

export const vouchersModule: CloudModule = {
  Query: {
    giftCardByCode: {
      needs: 'order.read',
      // A card of another location is answered too, with validHere false, so the caller must look
      // at that field.
      resolve: ({ locationId, code }: ByCode, context) => {
        const card = giftCardWith(context, code);
        return {
          ...card,
          status: statusOf(card, context.clock.now()),
          validHere: card.locationIds.includes(locationId),
        };
      },
    },
  },
  Mutation: {
    redeemLegacyPresence: { needs: 'voucher.redeem', resolve: redeemLegacyPresence },
    redeemVoucher: {
      needs: 'voucher.redeem',
      resolve: (args: Parameters<typeof redeemVoucher>[0], context) => redemptionView(redeemVoucher(args, context)),
    },
    reverseVoucherRedemption: {
      needs: 'voucher.redeem',
      resolve: (args: { redemptionId: string }, context) => redemptionView(reverseRedemption(args, context)),
    },
  },
};
