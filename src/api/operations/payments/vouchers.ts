import { type AnswerOf, flag, number, numberOrNull, text, value } from '../../fields-of';
import type { GiftCardStatus, PaymentMethod } from '../../schema-enums';
import { operation } from '../../operation';

export const PosRedeemMealVoucherDocument = operation<{
  locationId: string;
  input: { code: string; terminalId?: string };
}>('mutation PosRedeemMealVoucher($locationId: ID!, $input: RedeemVoucherInput!)')({
  redeemVoucher: {
    $: 'locationId: $locationId, input: $input',
    id: text,
    programName: text,
    /** The voucher's place among those sold together. */
    salePosition: numberOrNull,
    saleCount: numberOrNull,
  },
});

export const PosReverseMealVoucherDocument = operation<{ locationId: string; redemptionId: string }>(
  'mutation PosReverseMealVoucher($locationId: ID!, $redemptionId: ID!)',
)({ reverseVoucherRedemption: { $: 'locationId: $locationId, redemptionId: $redemptionId', id: text } });

const GIFT_CARD = { id: text, balanceCents: number, expiresAt: text, status: value<GiftCardStatus>(), validHere: flag };
export interface ServerGiftCard extends AnswerOf<typeof GIFT_CARD> {}

export const PosGiftCardByCodeDocument = operation<{ locationId: string; code: string }>(
  'query PosGiftCardByCode($locationId: ID!, $code: String!)',
)({ giftCardByCode: { $: 'locationId: $locationId, code: $code', ...GIFT_CARD } });

export interface PayWithGiftCardInput {
  locationId: string;
  orderId: string;
  code: string;
  amountCents: number;
}

export const PosPayWithGiftCardDocument = operation<{ input: PayWithGiftCardInput }>(
  'mutation PosPayWithGiftCard($input: PayWithGiftCardInput!)',
)({ payWithGiftCard: { $: 'input: $input', id: text, amountCents: number } });

export interface SellGiftCardInput {
  locationId: string;
  amountCents: number;
  method: PaymentMethod;
  buyerEmail?: string;
}

export const PosSellGiftCardDocument = operation<{ input: SellGiftCardInput }>(
  'mutation PosSellGiftCard($input: SellGiftCardInput!)',
)({ sellGiftCard: { $: 'input: $input', id: text, code: text, expiresAt: text, orderId: text } });
