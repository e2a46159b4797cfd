import type { GiftCardStatus, PaymentMethod } from '../../schema-enums';
import { operation } from '../../operation';

export interface MealVoucherRedemption {
  id: string;
  programName: string;
  /** The voucher's place among those sold together. */
  salePosition: number | null;
  saleCount: number | null;
}

export const PosRedeemMealVoucherDocument = operation<
  { redeemVoucher: MealVoucherRedemption },
  { locationId: string; input: { code: string; terminalId?: string } }
>('mutation PosRedeemMealVoucher($locationId: ID!, $input: RedeemVoucherInput!)', {
  redeemVoucher: {
    $: 'locationId: $locationId, input: $input',
    id: true,
    programName: true,
    salePosition: true,
    saleCount: true,
  },
});

export const PosReverseMealVoucherDocument = operation<
  { reverseVoucherRedemption: { id: string } },
  { locationId: string; redemptionId: string }
>('mutation PosReverseMealVoucher($locationId: ID!, $redemptionId: ID!)', {
  reverseVoucherRedemption: { $: 'locationId: $locationId, redemptionId: $redemptionId', id: true },
});

export interface ServerGiftCard {
  id: string;
  balanceCents: number;
  expiresAt: string;
  status: GiftCardStatus;
  validHere: boolean;
}

export const PosGiftCardByCodeDocument = operation<
  { giftCardByCode: ServerGiftCard },
  { locationId: string; code: string }
>('query PosGiftCardByCode($locationId: ID!, $code: String!)', {
  giftCardByCode: {
    $: 'locationId: $locationId, code: $code',
    id: true,
    balanceCents: true,
    expiresAt: true,
    status: true,
    validHere: true,
  },
});

export interface PayWithGiftCardInput {
  locationId: string;
  orderId: string;
  code: string;
  amountCents: number;
}

export const PosPayWithGiftCardDocument = operation<
  { payWithGiftCard: { id: string; amountCents: number } },
  { input: PayWithGiftCardInput }
>('mutation PosPayWithGiftCard($input: PayWithGiftCardInput!)', {
  payWithGiftCard: { $: 'input: $input', id: true, amountCents: true },
});

export interface SellGiftCardInput {
  locationId: string;
  amountCents: number;
  method: PaymentMethod;
  buyerEmail?: string;
}

export const PosSellGiftCardDocument = operation<
  { sellGiftCard: { id: string; code: string; expiresAt: string; orderId: string } },
  { input: SellGiftCardInput }
>('mutation PosSellGiftCard($input: SellGiftCardInput!)', {
  sellGiftCard: { $: 'input: $input', id: true, code: true, expiresAt: true, orderId: true },
});
