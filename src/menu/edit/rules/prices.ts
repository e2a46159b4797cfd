import type {
  BusinessVatRate,
  ChannelPriceList,
  PriceAmount,
  PriceWrite,
} from '../../../api/operations/menu/menu-edit';
import type { SalesChannel } from '../../../api/schema-enums';
import {
  changedPrice,
  priceSideOf,
  type PriceEdit,
  type PriceSide,
  type StoredPrice,
} from '../../../domain/money/catalogue-price';
import { formatCents } from '../../../domain/money/cents';

export const VAT_MISSING_TEXT = 'Scegli l’IVA';

const PRICE_LABELS: Partial<Record<SalesChannel, string>> = {
  dine_in: 'Prezzo sala',
  takeaway: 'Prezzo asporto',
  delivery: 'Prezzo domicilio',
};

export const priceLabelOf = (channel: SalesChannel): string => PRICE_LABELS[channel] ?? 'Prezzo';

/** One that is typed at the till, or is the option's, isn't changed here. */
export const canEditPrice = (priceCents: number | null): boolean => priceCents !== null;

/** As it is typed: "8,50". */
export const priceCentsText = (cents: number): string => formatCents(cents).slice('€'.length);

export function storedPriceFill(price: StoredPrice): { side: PriceSide; text: string } {
  const cents = price.netCents ?? price.grossCents;
  return { side: priceSideOf(price), text: cents === null ? '' : priceCentsText(cents) };
}

export const priceAmount = ({ side, cents }: PriceEdit): PriceAmount =>
  side === 'net' ? { netPriceCents: cents } : { grossPriceCents: cents };

/** Null when the price is what it was. */
export const priceWriteFor = (stored: StoredPrice | null, edited: PriceEdit, priceListId: string): PriceWrite | null =>
  changedPrice(stored, edited) && { priceListId, ...priceAmount(edited) };

export const priceListIdOf = (lists: readonly ChannelPriceList[], channel: SalesChannel): string | null =>
  lists.find((list) => list.channel === channel)?.priceListId ?? null;

export interface DefaultVat {
  basisPoints: number | null;
  /** Why nobody chose one for the operator. */
  notice: string | null;
}

const noDefault = (why: string): DefaultVat => ({
  basisPoints: null,
  notice: `${why} Scegli tu l’aliquota giusta.`,
});

/** Null for rates that couldn't be read. */
export function defaultVatChoice(
  ofBusiness: readonly BusinessVatRate[] | null,
  ofLocation: readonly { basisPoints: number }[],
): DefaultVat {
  if (!ofBusiness) return noDefault('Non riesco a leggere l’IVA predefinita: servono i permessi fiscali.');
  const usable = ofBusiness.find(
    ({ basisPoints, isDefault }) => isDefault && ofLocation.some((rate) => rate.basisPoints === basisPoints),
  );
  return usable ? { basisPoints: usable.basisPoints, notice: null } : noDefault('Nessuna IVA predefinita impostata.');
}
