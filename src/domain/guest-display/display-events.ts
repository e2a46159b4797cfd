/** How long a total that was just paid stays in sight. */
export const PAID_HOLD_MS = 30_000;

export interface DisplayLine {
  key: string;
  /** Null for the discounts. */
  quantity: number | null;
  name: string;
  details: readonly string[];
  amountCents: number;
}

/** An order as its guests read it. */
export interface DisplayOrder {
  lines: readonly DisplayLine[];
}

export type RegisterEvent =
  | { type: 'productTapped' }
  | { type: 'paid'; orderId: string; totalCents: number }
  | { type: 'registerLeft' };

export type CheckoutEvent =
  | { type: 'dueChanged'; orderId: string; order: DisplayOrder; dueCents: number }
  | { type: 'checkoutClosed' };

/** What the guests' side of the till hears from the operator's. */
export type DisplayNews = RegisterEvent | CheckoutEvent;
