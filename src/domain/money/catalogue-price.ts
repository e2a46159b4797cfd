import { centsForQuantity } from './cents';
import { grossFromNet, vatBreakdownFromGross, vatFromNet } from './vat';

export type PriceSide = 'net' | 'gross';

/** A price as the catalogue holds it. One that was entered net carries its net amount, any other only the gross. */
export interface StoredPrice {
  grossCents: number | null;
  netCents: number | null;
}

/** A price as the operator typed it. */
export interface PriceEdit {
  side: PriceSide;
  cents: number;
}

export interface PriceWriteRequest {
  /** An amount from a writer that doesn't say which side it is on. */
  legacyCents?: number;
  netCents?: number;
  grossCents?: number;
}

export type PriceWriteRule = 'price_amount_ambiguous' | 'price_is_net' | 'price_amount_required';
export type PriceWriteResult =
  | { ok: true; grossCents: number; netCents: number | null }
  | { ok: false; rule: PriceWriteRule };

export interface LineAmount {
  side: PriceSide;
  netCents: number;
  vatCents: number;
  grossCents: number;
}

export const priceSideOf = (price: StoredPrice): PriceSide => (price.netCents === null ? 'gross' : 'net');

export const otherSideCents = (cents: number, side: PriceSide, vatRatePercent: number) =>
  side === 'net' ? grossFromNet(cents, vatRatePercent) : vatBreakdownFromGross(cents, vatRatePercent).netCents;

/** The side the price was entered on is exact; the other one is derived once for the whole line. */
export function lineAmount(price: StoredPrice, quantity: number, vatRatePercent: number): LineAmount {
  if (price.netCents !== null) {
    const netCents = centsForQuantity(quantity, price.netCents);
    const vatCents = vatFromNet(netCents, vatRatePercent);
    return { side: 'net', netCents, vatCents, grossCents: netCents + vatCents };
  }
  // A price without any amount is refused like any other that is no integer.
  const grossCents = centsForQuantity(quantity, price.grossCents ?? Number.NaN);
  return { side: 'gross', ...vatBreakdownFromGross(grossCents, vatRatePercent), grossCents };
}

/** Settles which gross and net amounts a write to the catalogue stores. */
export function resolvePriceWrite(
  request: PriceWriteRequest,
  current: StoredPrice | null,
  vatRatePercent: number,
): PriceWriteResult {
  const { legacyCents, netCents, grossCents } = request;
  const given = [legacyCents, netCents, grossCents].filter((cents) => cents !== undefined);
  if (given.length > 1) return { ok: false, rule: 'price_amount_ambiguous' };
  if (netCents !== undefined) return netPrice(netCents, vatRatePercent);
  if (grossCents !== undefined) return { ok: true, grossCents, netCents: null };

  if (current !== null && current.netCents !== null) {
    if (legacyCents !== undefined && legacyCents !== current.grossCents) return { ok: false, rule: 'price_is_net' };
    return netPrice(current.netCents, vatRatePercent);
  }
  const kept = legacyCents ?? current?.grossCents ?? null;
  return kept === null ? { ok: false, rule: 'price_amount_required' } : { ok: true, grossCents: kept, netCents: null };
}

const netPrice = (netCents: number, vatRatePercent: number): PriceWriteResult => ({
  ok: true,
  grossCents: grossFromNet(netCents, vatRatePercent),
  netCents,
});

/** The edit, or null when it says what the catalogue already holds. */
export function changedPrice(current: StoredPrice | null, edit: PriceEdit): PriceEdit | null {
  if (current === null || current.grossCents === null) return edit;
  const unchanged = edit.side === priceSideOf(current) && edit.cents === (current.netCents ?? current.grossCents);
  return unchanged ? null : edit;
}
