import { grossOf } from '../../order-lines/order-item';
import type { ReceiptLine } from './receipt-line';

/** Gross cents still to collect at each VAT rate (basis points); never negative. */
export type ResidualByRate = ReadonlyMap<number, bigint>;

export interface Residual {
  ok: true;
  residualByRate: ResidualByRate;
  /** Less than the rates add up to once guests have paid for dishes, at their full price, on a discounted bill. */
  dueCents: bigint;
}

export type ResidualResult =
  | Residual
  | { ok: false; rule: 'discount_exceeds_rate_gross'; vatRateBasisPoints: number; grossCents: bigint };

type RateGross = Pick<ReceiptLine, 'vatRate' | 'grossCents'>;

/** What was sold at each rate, less what earlier receipts already state. */
export function buildResidualByRate(
  orderLines: readonly { unitPriceCents: bigint; quantity: number; vatRateBasisPoints: number }[],
  earlierReceiptLines: readonly RateGross[],
): ResidualResult {
  const sold = sumByRate(orderLines.map((line) => ({ vatRate: line.vatRateBasisPoints, grossCents: grossOf(line) })));
  const receipted = sumByRate(earlierReceiptLines);
  const residualByRate = new Map<number, bigint>();
  let dueCents = 0n;
  for (const { grossCents } of earlierReceiptLines) dueCents -= grossCents;
  for (const [vatRateBasisPoints, grossCents] of sold) {
    if (grossCents < 0n) return { ok: false, rule: 'discount_exceeds_rate_gross', vatRateBasisPoints, grossCents };
    const left = grossCents - (receipted.get(vatRateBasisPoints) ?? 0n);
    residualByRate.set(vatRateBasisPoints, left > 0n ? left : 0n);
    dueCents += grossCents;
  }
  return { ok: true, residualByRate, dueCents };
}

export function sumByRate(lines: readonly RateGross[]): Map<number, bigint> {
  const sums = new Map<number, bigint>();
  for (const { vatRate, grossCents } of lines) sums.set(vatRate, (sums.get(vatRate) ?? 0n) + grossCents);
  return sums;
}
