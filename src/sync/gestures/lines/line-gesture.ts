/** A product on its way into an order. */
export interface LineGesture {
  orderId: string;
  productId: string;
  name: string;
  unitPriceCents: number;
  vatRateBasisPoints: number;
  quantity: number;
  modifiers?: readonly ModifierChoice[];
  /** False for a product that is priced by its options alone. */
  parentHasOwnPrice?: boolean;
  /** What the till set itself instead of taking it from the catalogue. */
  till?: { price?: boolean; vatRate?: boolean; name?: boolean };
  /** The marker of the course that the line belongs to. */
  courseItemId?: string;
}

export interface ModifierChoice {
  optionId: string;
  /** Null for an option that is no product of its own. */
  productId: string | null;
  name: string;
  unitPriceCents: number;
  vatRateBasisPoints: number;
}
