import type { OrderLineRecord, PaymentRecord } from './records';

// The till works out the same figures with rules of its own. Nothing here may be taken from there, or a mistake in them
// would never show as a difference between the two.

type Line = Pick<OrderLineRecord, 'quantity' | 'status' | 'unitPriceCents' | 'vatBasisPoints'>;

export const isLive = ({ status }: Pick<Line, 'status'>) => status !== 'deleted';

export const grossOf = ({ unitPriceCents, quantity }: Pick<Line, 'quantity' | 'unitPriceCents'>) =>
  unitPriceCents * quantity;

export const sumOf = (amounts: Iterable<number>): number => {
  let sum = 0;
  for (const amount of amounts) sum += amount;
  return sum;
};

export const totalOf = (lines: readonly Line[]) => sumOf(lines.filter(isLive).map(grossOf));

export function sumByRate(amounts: readonly (readonly [vatBasisPoints: number, cents: number])[]): Map<number, number> {
  const sums = new Map<number, number>();
  for (const [rate, cents] of amounts) sums.set(rate, (sums.get(rate) ?? 0) + cents);
  return sums;
}

export const grossByRate = (lines: readonly Line[]) =>
  sumByRate(lines.filter(isLive).map((line) => [line.vatBasisPoints, grossOf(line)]));

/** The VAT that prices include. */
const vatCentsIn = (grossCents: number, vatBasisPoints: number) =>
  grossCents - Math.round((grossCents * 10_000) / (10_000 + vatBasisPoints));

export const vatByRate = (lines: readonly Line[]) =>
  Array.from(grossByRate(lines), ([rate, cents]) => ({ vatRate: rate / 100, vatCents: vatCentsIn(cents, rate) }));

/** An invoice to follow is still to be paid; a meal voucher is as good as money. */
export const isMoney = ({ status, method }: PaymentRecord) =>
  status === 'completed' || (status === 'deferred' && method === 'voucher');

export const collectedOf = (payments: readonly PaymentRecord[]) =>
  sumOf(payments.filter(isMoney).map(({ amountCents }) => amountCents));

/**
 * Shares in proportion to the weights that add up to the whole: each gets its full cents, and the cents left over go
 * to those that lost most by that, the first of them on a tie.
 */
export function sharesOf(cents: number, weights: readonly number[]): number[] {
  const whole = sumOf(weights);
  const exact = weights.map((weight) => (cents * weight) / whole);
  const shares = exact.map(Math.floor);
  // In double precision, as the receipts have it: by whole numbers a tie could give the cent to another VAT rate.
  const lost = exact.map((share, index) => share - shares[index]!);
  const byLoss = [...lost.keys()].toSorted((a, b) => lost[b]! - lost[a]! || a - b);
  for (const index of byLoss.slice(0, cents - sumOf(shares))) shares[index]! += 1;
  return shares;
}
