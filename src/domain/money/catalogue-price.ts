import { grossFromNet, vatBreakdownFromGross } from './vat';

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

export const priceSideOf = (price: StoredPrice): PriceSide => (price.netCents === null ? 'gross' : 'net');

export const otherSideCents = (cents: number, side: PriceSide, vatRatePercent: number) =>
  side === 'net' ? grossFromNet(cents, vatRatePercent) : vatBreakdownFromGross(cents, vatRatePercent).netCents;

/** The edit, or null when it says what the catalogue already holds. */
export function changedPrice(current: StoredPrice | null, edit: PriceEdit): PriceEdit | null {
  if (current === null || current.grossCents === null) return edit;
  const unchanged = edit.side === priceSideOf(current) && edit.cents === (current.netCents ?? current.grossCents);
  return unchanged ? null : edit;
}
