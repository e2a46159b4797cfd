import type { GiftCardStatus, PaymentMethod } from '../schema-enums';
import { graphql } from '../graphql-executor';

export interface MealVoucherRedemption {
  id: string;
  programName: string;
  /** The voucher's place among those sold together. */
  salePosition: number | null;
  saleCount: number | null;
}

export const PosRedeemMealVoucherDocument = graphql<
  { redeemVoucher: MealVoucherRedemption },
  { locationId: string; input: { code: string; terminalId?: string } }
>(`
  mutation PosRedeemMealVoucher($locationId: ID!, $input: RedeemVoucherInput!) {
    redeemVoucher(locationId: $locationId, input: $input) {
      id
      programName
      salePosition
      saleCount
    }
  }
`);

export const PosReverseMealVoucherDocument = graphql<
  { reverseVoucherRedemption: { id: string } },
  { locationId: string; redemptionId: string }
>(`
  mutation PosReverseMealVoucher($locationId: ID!, $redemptionId: ID!) {
    reverseVoucherRedemption(locationId: $locationId, redemptionId: $redemptionId) {
      id
    }
  }
`);

export interface ServerGiftCard {
  id: string;
  balanceCents: number;
  expiresAt: string;
  status: GiftCardStatus;
  validHere: boolean;
}

export const PosGiftCardByCodeDocument = graphql<
  { giftCardByCode: ServerGiftCard },
  { locationId: string; code: string }
>(`
  query PosGiftCardByCode($locationId: ID!, $code: String!) {
    giftCardByCode(locationId: $locationId, code: $code) {
      id
      balanceCents
      expiresAt
      status
      validHere
    }
  }
`);

export interface PayWithGiftCardInput {
  locationId: string;
  orderId: string;
  code: string;
  amountCents: number;
}

export const PosPayWithGiftCardDocument = graphql<
  { payWithGiftCard: { id: string; amountCents: number } },
  { input: PayWithGiftCardInput }
>(`
  mutation PosPayWithGiftCard($input: PayWithGiftCardInput!) {
    payWithGiftCard(input: $input) {
      id
      amountCents
    }
  }
`);

export interface SellGiftCardInput {
  locationId: string;
  amountCents: number;
  method: PaymentMethod;
  buyerEmail?: string;
}

export const PosSellGiftCardDocument = graphql<
  { sellGiftCard: { id: string; code: string; expiresAt: string; orderId: string } },
  { input: SellGiftCardInput }
>(`
  mutation PosSellGiftCard($input: SellGiftCardInput!) {
    sellGiftCard(input: $input) {
      id
      code
      expiresAt
      orderId
    }
  }
`);
