import { formatCents } from '../../domain/money/cents';
import { parsePositiveInt } from '../../domain/money/typed-number';
import type { EqualSplitBase } from '../../domain/payments/checkout/record-payment-input';
import { equalSplitShares } from '../../domain/payments/equal-split';
import { partsWord } from '../../orders/payment-texts';
import { MIN_SPLIT_PARTS } from '../rules/amount-modes';
import type { AmountValues } from '../rules/checkout-opening';

type PartsValues = Pick<AmountValues, 'splitParts' | 'partsCovered'>;

/** A split in equal parts as it is put together. */
export interface SplitParts {
  parts: number;
  /** Not paid yet. */
  left: number;
  /** Paid now. */
  covered: number;
}

export function splitPartsOf({ splitParts, partsCovered }: PartsValues, paidParts: number): SplitParts {
  const parts = countOr(splitParts, MIN_SPLIT_PARTS);
  return { parts, left: Math.max(0, parts - paidParts), covered: countOr(partsCovered, 1) };
}

function countOr(text: string, fallback: number): number {
  const count = parsePositiveInt(text);
  return count.ok ? count.value : fallback;
}

/** One part more or less in the bill. What is paid now never exceeds what is left. */
export function stepParts(values: PartsValues, by: 1 | -1, paidParts: number): PartsValues {
  const { parts, covered } = splitPartsOf(values, paidParts);
  const next = Math.max(MIN_SPLIT_PARTS, parts + by);
  return { splitParts: String(next), partsCovered: String(within(covered, next - paidParts)) };
}

/** One part more or less that is paid now. */
export const stepCovered = (
  { partsCovered }: Pick<PartsValues, 'partsCovered'>,
  by: 1 | -1,
  left: number,
): Pick<PartsValues, 'partsCovered'> => ({ partsCovered: String(within(countOr(partsCovered, 1) + by, left)) });

const within = (count: number, left: number) => Math.max(1, Math.min(count, left));

/** What the guest pays, or why that can't be. */
export function splitCaption(
  { parts, left, covered }: SplitParts,
  { baseCents, paidParts }: EqualSplitBase,
  { remainingCents, locked }: { remainingCents: number; locked: boolean },
): string {
  if (covered > left) return 'Scegli quante parti paga adesso.';
  const shares = equalSplitShares(baseCents, parts).slice(paidParts, paidParts + covered);
  const sum = shares.reduce((total, share) => total + share, 0);
  if (sum > remainingCents) {
    const wayOut = locked ? ': sblocca e ridividi il resto.' : '.';
    return `La quota di ${formatCents(sum)} supera quello che resta da incassare (${formatCents(remainingCents)})${wayOut}`;
  }
  const amounts = [...new Set([Math.min(...shares), Math.max(...shares)])].map(formatCents);
  return `${covered} ${partsWord(covered)} su ${parts} · ${amounts.join('–')} a parte`;
}
