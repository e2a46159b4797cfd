import { requireCents } from './cents';

export interface VatBreakdown {
  netCents: number;
  vatCents: number;
}

/** Takes the VAT out of a gross amount. Rates are in percent and may carry decimals. */
export function vatBreakdownFromGross(grossCents: number, vatRatePercent: number): VatBreakdown {
  requireCents(grossCents, 'grossCents');
  requireVatRate(vatRatePercent);
  const netCents = roundCents((grossCents * 100) / (100 + vatRatePercent));
  return { netCents, vatCents: grossCents - netCents };
}

export function vatFromNet(netCents: number, vatRatePercent: number): number {
  requireCents(netCents, 'netCents');
  requireVatRate(vatRatePercent);
  return roundCents((netCents * vatRatePercent) / 100);
}

export const grossFromNet = (netCents: number, vatRatePercent: number) =>
  netCents + vatFromNet(netCents, vatRatePercent);

/** The VAT of all that was sold at one rate: with a gross that fits the taxable amount, the two add up to the cent. */
export function rateBlockVatCents(
  block: { grossCents: number | null; taxableCents: number },
  vatRatePercent: number,
): number {
  if (block.grossCents !== null) {
    const { netCents, vatCents } = vatBreakdownFromGross(block.grossCents, vatRatePercent);
    if (netCents === block.taxableCents) return vatCents;
  }
  return vatFromNet(block.taxableCents, vatRatePercent);
}

function requireVatRate(percent: number): void {
  if (!(percent >= 0 && percent < Infinity)) throw new RangeError('vatRatePercent must be >= 0');
}

// Halves go up, below zero too. The sum turns the −0 of a small negative amount into 0.
const roundCents = (cents: number) => Math.round(cents) + 0;
