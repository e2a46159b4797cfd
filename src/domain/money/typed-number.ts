export type AmountRule = 'invalid_amount' | 'amount_exceeds_residual';
export type AmountResult = { ok: true; cents: number } | { ok: false; rule: AmountRule };
export type CountResult = { ok: true; value: number } | { ok: false };

const UP_TO_TWO_DECIMALS = /^(\d*)(?:[.,](\d{0,2}))?$/;

/** Hundredths of a number typed with a comma or a point, or null when the text is no such number above 0. */
export function parseHundredths(text: string): number | null {
  const match = UP_TO_TWO_DECIMALS.exec(text.replace(/\s/g, ''));
  if (!match) return null;
  const hundredths = Number(match[1] + (match[2] ?? '').padEnd(2, '0'));
  return hundredths > 0 && Number.isSafeInteger(hundredths) ? hundredths : null;
}

/** Reads an amount in euros as people type it: "12,50", "12.5" or "1 000". */
export function parseAmountToCents(text: string, maxCents?: number): AmountResult {
  const cents = parseHundredths(text);
  if (cents === null) return { ok: false, rule: 'invalid_amount' };
  if (maxCents !== undefined && cents > maxCents) return { ok: false, rule: 'amount_exceeds_residual' };
  return { ok: true, cents };
}

export function parsePositiveInt(text: string): CountResult {
  const digits = text.trim();
  const value = /^\d+$/.test(digits) ? Number(digits) : 0;
  return value > 0 && Number.isSafeInteger(value) ? { ok: true, value } : { ok: false };
}
