const NUMBER_DIGITS = 3;

export interface BulkAssetCodePlan {
  codes: string[];
  /** Codes that exist already and lie before the last new one. */
  skippedCodes: string[];
}

/** "WC-007", or "007" without a prefix. */
export function formatAssetCode(prefix: string, number: number): string {
  requirePositive(number, 'Asset number');
  const digits = String(number).padStart(NUMBER_DIGITS, '0');
  const start = prefix.trim().replace(/-+$/, '');
  return start ? `${start}-${digits}` : digits;
}

/** Numbers from 1, so that the gaps of deleted assets are filled first. */
export function planBulkAssetCodes(prefix: string, count: number, existingCodes: readonly string[]): BulkAssetCodePlan {
  requirePositive(count, 'Count');
  const existing = new Set(existingCodes);
  const plan: BulkAssetCodePlan = { codes: [], skippedCodes: [] };
  for (let number = 1; plan.codes.length < count; number++) {
    const code = formatAssetCode(prefix, number);
    (existing.has(code) ? plan.skippedCodes : plan.codes).push(code);
  }
  return plan;
}

function requirePositive(value: number, name: string): void {
  if (!Number.isSafeInteger(value) || value < 1)
    throw new RangeError(`${name} must be a positive integer, got ${value}`);
}
