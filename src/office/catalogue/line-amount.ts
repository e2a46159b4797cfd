import type { PriceSide, StoredPrice } from '../../domain/money/catalogue-price';
import { centsForQuantity } from '../../domain/money/cents';
import { vatBreakdownFromGross, vatFromNet } from '../../domain/money/vat';

export interface LineAmount {
  side: PriceSide;
  netCents: number;
  vatCents: number;
  grossCents: number;
}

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
