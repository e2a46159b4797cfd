/** One for each whole euro; money given back takes none away. */
export function pointsForSpend(spendCents: number): number {
  if (!Number.isSafeInteger(spendCents)) throw new RangeError('spendCents must be a safe integer');
  return Math.max(0, Math.floor(spendCents / 100));
}
