export const GIFT_CARD_AMOUNTS = [2500, 5000, 10_000] as const;
export const GIFT_CARD_METHODS = ['cash', 'card', 'debit'] as const;

/** The card that a guest asks for, and how they pay it. */
export interface GiftCardWish {
  /** One of the usual amounts, or what is typed. */
  amountCents: (typeof GIFT_CARD_AMOUNTS)[number] | 'other';
  typedAmount: string;
  method: (typeof GIFT_CARD_METHODS)[number];
  email: string;
}
