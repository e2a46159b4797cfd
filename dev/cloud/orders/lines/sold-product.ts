import { businessOf } from '../../at-location';
import { modifierGroupsByProduct } from '../../catalogue/modifiers/groups-by-product';
import type { ProductRecord } from '../../catalogue/records';
import type { CloudContext } from '../../context';
import { refuseOrder } from '../order';
import type { OrderLineRecord, OrderRecord } from '../records';

/** What the till set itself instead of taking it from the catalogue. */
export interface TypedAtTill {
  unitPriceCents?: number | null;
  /** Basis points. */
  vatRate?: number | null;
  name?: string | null;
}

export const toBasisPoints = (percent: number) => percent * 100;

export const isRateAt = (context: CloudContext, { locationId }: OrderRecord, vatBasisPoints: number): boolean =>
  context.state.businesses
    .get(businessOf(context, { locationId }))!
    .vatRates.some(({ basisPoints }) => basisPoints === vatBasisPoints);

/** A product as it sells on the order's channel now, whatever the till's copy of the catalogue still says. */
export function soldProduct(context: CloudContext, order: OrderRecord, productId: string, typed: TypedAtTill) {
  const product = context.state.products.get(productId);
  if (product?.status !== 'active' || product.businessId !== businessOf(context, order)) {
    throw refuseOrder('no_price_for_channel');
  }
  const name = typed.name?.trim();
  if (product.askName && !name) throw refuseOrder('till_name_required');
  if (!product.askName && typed.name != null) throw refuseOrder('till_name_not_accepted');
  return { product, name: name ?? product.name, ...priceOf(context, order, product, typed) };
}

function priceOf(
  context: CloudContext,
  order: OrderRecord,
  product: ProductRecord,
  { unitPriceCents, vatRate }: TypedAtTill,
): Pick<OrderLineRecord, 'unitPriceCents' | 'vatBasisPoints'> {
  if (product.askPrice) {
    if (!unitPriceCents || unitPriceCents < 0) throw refuseOrder('till_price_invalid');
    const vatBasisPoints = vatRate ?? toBasisPoints(product.askPrice.vatRate);
    if (!isRateAt(context, order, vatBasisPoints)) throw refuseOrder('till_vat_rate_invalid');
    return { unitPriceCents, vatBasisPoints };
  }
  if (unitPriceCents != null || vatRate != null) throw refuseOrder('till_price_not_accepted');
  const price = product.prices[order.channel];
  if (price) return { unitPriceCents: price.priceCents, vatBasisPoints: toBasisPoints(price.vatRate) };
  if (!isPricedByOption(context, order, product)) throw refuseOrder('no_price_for_channel');
  return { unitPriceCents: 0, vatBasisPoints: 0 };
}

/** A carafe costs what its size costs, and so does a dish with an option that takes the place of its own price. */
export function isPricedByOption(
  { state }: CloudContext,
  { channel }: OrderRecord,
  product: ProductRecord,
  chosen: readonly { productId: string | null }[] = [],
): boolean {
  const groups = modifierGroupsByProduct(state, product.businessId)(product.id);
  const replacing = groups.filter(({ pricingMode }) => pricingMode === 'replace');
  const isOption = (productId: string | null) =>
    replacing.some(({ options }) => options.some((option) => option.productId === productId));
  const hasNoOther = !product.prices[channel] && replacing.some(({ minSelect }) => minSelect > 0);
  return !product.askPrice && (hasNoOther || chosen.some(({ productId }) => isOption(productId)));
}

/** What the dish itself costs once its options are others. */
export function priceWithOptions(
  context: CloudContext,
  order: OrderRecord,
  product: ProductRecord,
  before: readonly OrderLineRecord[],
  after: readonly { productId: string }[],
): Partial<Pick<OrderLineRecord, 'unitPriceCents' | 'vatBasisPoints'>> {
  if (isPricedByOption(context, order, product, after)) return { unitPriceCents: 0, vatBasisPoints: 0 };
  const price = product.prices[order.channel];
  if (!price || !isPricedByOption(context, order, product, before)) return {};
  return { unitPriceCents: price.priceCents, vatBasisPoints: toBasisPoints(price.vatRate) };
}
