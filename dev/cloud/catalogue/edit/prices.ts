import type { SalesChannel } from '../../../../src/api/schema-enums';
import { resolvePriceWrite } from '../../../../src/office/catalogue/price-write';
import { businessOf, type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import { refusal } from '../../refusal';
import type { Price, ProductRecord } from '../records';
import { badRequest } from './business-records';

/** A business may sell one dish at three prices. */
const PRICE_LISTS = { dine_in: 'listino-sala', takeaway: 'listino-asporto', delivery: 'listino-domicilio' } as const;
type PricedChannel = keyof typeof PRICE_LISTS;
const CHANNELS = Object.keys(PRICE_LISTS) as PricedChannel[];

/** Basis points, for what a new product is sold at until somebody says otherwise. */
export const USUAL_VAT = 1000;

export const priceLists = () => CHANNELS.map((channel) => ({ channel, priceListId: PRICE_LISTS[channel] }));

export interface PriceAmounts {
  priceListId: string;
  netPriceCents?: number | null;
  grossPriceCents?: number | null;
}

/** One for each list that sells it, also where the till asks for the amount. */
export const priceRowsOf = ({ id, prices, askPrice }: ProductRecord) =>
  priceLists().flatMap(({ channel, priceListId }) => {
    const price: { vatRate: number } | null = prices[channel] ?? askPrice;
    return price ? [{ priceCents: null, netPriceCents: null, ...price, productId: id, priceListId }] : [];
  });

/** The prices of a product once one list has the new one. */
export function withPrice(
  context: CloudContext,
  at: AtLocation,
  prices: ProductRecord['prices'],
  { priceListId, netPriceCents, grossPriceCents }: PriceAmounts,
  vatPercent?: number,
): ProductRecord['prices'] {
  const channel: SalesChannel | undefined = CHANNELS.find((candidate) => PRICE_LISTS[candidate] === priceListId);
  if (!channel) throw badRequest(`${priceListId} is no price list`);
  const vatRate = vatPercent ?? prices[channel]?.vatRate ?? USUAL_VAT / 100;
  const { vatRates } = context.state.businesses.get(businessOf(context, at))!;
  if (!vatRates.some(({ basisPoints }) => basisPoints === vatRate * 100)) throw badRequest(`No VAT of ${vatRate}%`);

  const amount = { netCents: netPriceCents ?? undefined, grossCents: grossPriceCents ?? undefined };
  const written = resolvePriceWrite(amount, null, vatRate);
  if (!written.ok) throw refusal('BAD_REQUEST', written.rule);
  if (written.grossCents <= 0) throw badRequest('A price is above zero');
  const price: Price = {
    priceCents: written.grossCents,
    vatRate,
    ...(written.netCents !== null && { netPriceCents: written.netCents }),
  };
  return { ...prices, [channel]: price };
}
