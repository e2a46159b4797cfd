import { orderItemVatRateToBasisPoints } from '../money/vat-basis-points';

export interface DishPrice {
  unitPriceCents: number;
  vatRateBasisPoints: number;
}

/** What the catalogue says of a dish's price. */
interface PricedProduct {
  /** Null when the dish costs what its options cost, or isn't sold. */
  priceCents: number | null;
  vatRatePercent: number | null;
  /** Given when the price is typed at the till: then no option takes its place. */
  askPrice: object | null;
  modifierGroups: readonly { pricingMode: 'add' | 'replace'; options: readonly { id: string }[] }[];
}

type Choice = readonly { optionId: string }[];

/** The dish is a line of € 0 then, and its options bring price and VAT. */
const PRICED_BY_OPTION: DishPrice = { unitPriceCents: 0, vatRateBasisPoints: 0 };

export const isPriceReplaced = ({ askPrice, modifierGroups }: PricedProduct, chosen: Choice): boolean =>
  askPrice === null &&
  modifierGroups.some(
    ({ pricingMode, options }) =>
      pricingMode === 'replace' && options.some(({ id }) => chosen.some(({ optionId }) => optionId === id)),
  );

/** What the dish itself costs on its way into an order with these options. */
export function priceOfDish(
  product: PricedProduct,
  chosen: Choice,
  { unitPriceCents, vatRateBasisPoints }: DishPrice,
): DishPrice & { parentHasOwnPrice: boolean } {
  const isPriced = product.priceCents !== null || product.askPrice !== null;
  const parentHasOwnPrice = isPriced && !isPriceReplaced(product, chosen);
  return { ...(parentHasOwnPrice ? { unitPriceCents, vatRateBasisPoints } : PRICED_BY_OPTION), parentHasOwnPrice };
}

/** What it costs once its options are others. A price that somebody has changed stays, unless an option has taken its place. */
export function priceAfterChoice(now: DishPrice, product: PricedProduct, before: Choice, after: Choice): DishPrice {
  if (isPriceReplaced(product, after)) return PRICED_BY_OPTION;
  const { priceCents, vatRatePercent } = product;
  if (!isPriceReplaced(product, before) || priceCents === null || vatRatePercent === null) return now;
  return { unitPriceCents: priceCents, vatRateBasisPoints: orderItemVatRateToBasisPoints(vatRatePercent) };
}
