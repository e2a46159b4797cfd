import { orderItemVatRateToBasisPoints } from '../domain/money/vat-basis-points';
import type { CatalogModifierGroup, CatalogProduct } from '../store/catalogue/records';

/** What has to be chosen before the product is a line; one of the choices may set its price. */
interface RequiredModifiers {
  pricedByOptions: boolean;
}

interface PricedPick<Kind extends string> {
  kind: Kind;
  unitPriceCents: number;
  vatRateBasisPoints: number;
  modifiers: RequiredModifiers | null;
}

/** What a tap on the product does to an order. */
export type ProductPick =
  | PricedPick<'add'>
  | PricedPick<'askName'>
  | { kind: 'askPrice'; asksName: boolean; vatRateBasisPoints: number; modifiers: RequiredModifiers | null }
  | { kind: 'off'; reason: 'no_price_for_channel' };

type PricedProduct = Pick<CatalogProduct, 'priceCents' | 'askPrice' | 'modifierGroups'>;
type PickedProduct = PricedProduct & Pick<CatalogProduct, 'vatRatePercent' | 'askName'>;

const setsPrice = (group: CatalogModifierGroup) => group.pricingMode === 'replace';

export function productPick(product: PickedProduct): ProductPick {
  const { priceCents, vatRatePercent, askPrice, askName } = product;
  const required = product.modifierGroups.filter((group) => group.minSelect > 0);
  const modifiers = required.length > 0 ? { pricedByOptions: required.some(setsPrice) } : null;
  if (askPrice) {
    const vatRateBasisPoints = orderItemVatRateToBasisPoints(askPrice.vatRatePercent);
    return { kind: 'askPrice', asksName: askName, vatRateBasisPoints, modifiers };
  }
  if (priceCents !== null && vatRatePercent !== null) {
    const vatRateBasisPoints = orderItemVatRateToBasisPoints(vatRatePercent);
    return { kind: askName ? 'askName' : 'add', unitPriceCents: priceCents, vatRateBasisPoints, modifiers };
  }
  return modifiers?.pricedByOptions
    ? { kind: 'add', unitPriceCents: 0, vatRateBasisPoints: 0, modifiers }
    : { kind: 'off', reason: 'no_price_for_channel' };
}

/** No price can be typed for such a product: it is the option's. */
export const isPricedByItsOption = ({ priceCents, askPrice, modifierGroups }: PricedProduct): boolean =>
  askPrice === null && modifierGroups.some((group) => setsPrice(group) && (priceCents === null || group.minSelect > 0));
