import { allocateCents } from '../../money/cents';
import { grossOf } from '../../order-lines/order-item';
import { receiptLine, taxableOf, type AllocationItem, type ReceiptLine } from './receipt-line';
import { sumByRate, type ResidualByRate } from './residual-by-rate';
import { toSafeCents } from './safe-cents';

export const CLOSING_RECEIPT_POLICY = { hideZeroGrossLines: true } as const;

/**
 * The receipt of a whole bill, dish by dish, discounts last. Null when the dishes don't account for the residual rate
 * by rate, as after an earlier payment, or when nothing positive at a rate can carry its net.
 */
export function itemizedClosingLines(
  residualByRate: ResidualByRate,
  items: readonly AllocationItem[],
): ReceiptLine[] | null {
  const offered = items.map((item) => ({ item, vatRate: item.vatRate, grossCents: grossOf(item), taxableCents: 0n }));
  const priced = offered.filter(({ grossCents }) => grossCents !== 0n);
  const grossByRate = sumByRate(priced);
  if (priced.length === 0 || !sameGross(grossByRate, residualByRate)) return null;

  const shown = CLOSING_RECEIPT_POLICY.hideZeroGrossLines ? priced : offered;
  const printed = [
    ...shown.filter(({ grossCents }) => grossCents >= 0n),
    ...shown.filter(({ grossCents }) => grossCents < 0n),
  ];

  for (const [vatRate, rateGross] of grossByRate) {
    const ofRate = printed.filter((line) => line.vatRate === vatRate);
    const positive = ofRate.filter(({ grossCents }) => grossCents > 0n);
    if (positive.length === 0) return null;

    // The net of the rate is computed once, so that the dishes add up to what one line for the whole rate would say.
    let netToShare = taxableOf(rateGross, vatRate, 'rate gross');
    for (const line of ofRate) {
      if (line.grossCents >= 0n) continue;
      line.taxableCents = taxableOf(line.grossCents, vatRate, 'line gross');
      netToShare -= line.taxableCents;
    }
    const shares = allocateCents(
      Number(netToShare),
      positive.map(({ grossCents }) => toSafeCents('line gross', grossCents)),
    );
    positive.forEach((line, index) => (line.taxableCents = BigInt(shares[index]!)));
  }
  return printed.map(({ item, grossCents, taxableCents }) => receiptLine(item, grossCents, taxableCents));
}

function sameGross(one: ResidualByRate, other: ResidualByRate): boolean {
  const rates = new Set([...one.keys(), ...other.keys()]);
  return [...rates].every((rate) => (one.get(rate) ?? 0n) === (other.get(rate) ?? 0n));
}
