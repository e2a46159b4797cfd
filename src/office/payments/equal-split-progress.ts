import type { EqualSplitState } from '../../domain/payments/equal-split';

/** A split's progress as the cloud counts it. */
export interface EqualSplitProgress {
  /** Null or absent while no split runs. */
  baseCents?: number | null;
  paidParts: number;
  remainingParts: number;
}

export const activeSplitTotal = ({ paidParts, remainingParts }: EqualSplitProgress) => paidParts + remainingParts;

export const hasEqualSplitHistory = ({ paidParts }: EqualSplitProgress) => paidParts > 0;

export function equalSplitInProgress(progress: EqualSplitProgress | null): EqualSplitState | null {
  if (progress?.baseCents == null) return null;
  return { baseCents: progress.baseCents, parts: activeSplitTotal(progress), paidParts: progress.paidParts };
}
