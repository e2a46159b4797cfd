import { modifierGroupsByProduct } from '../../catalogue/modifiers/groups-by-product';
import type { ProductRecord } from '../../catalogue/records';
import type { CloudContext } from '../../context';
import { businessOf } from '../../customers/customer';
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
    .get(businessOf(context, locationId))!
    .vatRates.some(({ basisPoints }) => basisPoints === vatBasisPoints);

/** A product as it sells on the order's channel now, whatever the till's copy of the catalogue still says. */
export function soldProduct(context: CloudContext, order: OrderRecord, productId: string, typed: TypedAtTill) {
  const product = context.state.products.get(productId);
  if (product?.status !== 'active' || product.businessId !== businessOf(context, order.locationId)) {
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

/** A carafe costs what its size costs. */
export const isPricedByOption = ({ state }: CloudContext, { channel }: OrderRecord, product: ProductRecord): boolean =>
  !product.askPrice &&
  !product.prices[channel] &&
  modifierGroupsByProduct(
    state,
    product.businessId,
  )(product.id).some(({ pricingMode, minSelect }) => pricingMode === 'replace' && minSelect > 0);
