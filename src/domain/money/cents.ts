/** The cloud keeps every amount in 32 bits. */
export const MAX_ORDER_CENTS = 2_147_483_647;

export function requireCents(cents: number, name: string): void {
  if (!Number.isSafeInteger(cents)) throw new RangeError(`${name} must be an integer`);
}

/** Shares out the cents by weight. The cents that don't divide go to the largest remainders, then to the first places. */
export function allocateCents(totalCents: number, weights: readonly number[]): number[] {
  requireCents(totalCents, 'totalCents');
  if (weights.length === 0) throw new RangeError('weights must not be empty');
  if (!weights.every((weight) => weight >= 0 && weight < Infinity)) throw new RangeError('weights must be >= 0');
  const totalWeight = weights.reduce((sum, weight) => sum + weight, 0);
  if (totalWeight === 0) throw new RangeError('total weight must be > 0');

  const total = Math.abs(totalCents);
  const exact = weights.map((weight) => (total * weight) / totalWeight);
  const shares = exact.map(Math.floor);
  const left = shares.reduce((rest, share) => rest - share, total);
  const byRemainder = exact
    .map((share, place) => ({ place, remainder: share - shares[place]! }))
    .sort((a, b) => b.remainder - a.remainder || a.place - b.place);
  // Amounts in the trillions of euros outgrow the division's precision, which can then hand out a cent too many.
  for (const { place } of byRemainder.slice(0, Math.abs(left))) shares[place]! += Math.sign(left);
  return totalCents < 0 ? shares.map((share) => 0 - share) : shares;
}

const PLAIN_DECIMAL = /^(\d+)(?:\.(\d+))?(?:e([+-]\d+))?$/;

/** Prices hours or kilograms. The quantity counts as the decimal number people read: 0.1 is exactly a tenth. */
export function centsForQuantity(quantity: number, unitPriceCents: number): number {
  if (!(quantity >= 0 && quantity < Infinity)) throw new RangeError('quantity must be a finite number >= 0');
  requireCents(unitPriceCents, 'unitPriceCents');
  const match = PLAIN_DECIMAL.exec(String(quantity));
  if (!match) throw new RangeError(`not a plain decimal: ${quantity}`);
  const [, whole, fraction = '', exponent = '0'] = match;
  const scale = fraction.length - Number(exponent);
  const product = BigInt(whole! + fraction) * BigInt(unitPriceCents);
  if (scale <= 0) return Number(product * powerOfTen(-scale));
  const unit = powerOfTen(scale);
  return Number(floorDiv(2n * product + unit, 2n * unit));
}

const powerOfTen = (exponent: number) => BigInt('1' + '0'.repeat(exponent));

function floorDiv(dividend: bigint, divisor: bigint): bigint {
  const quotient = dividend / divisor;
  return dividend < 0n && quotient * divisor !== dividend ? quotient - 1n : quotient;
}

/** "€1234,56", and "−€0,05" for a negative amount. */
export function formatCents(cents: number): string {
  const amount = Math.abs(cents);
  const rest = amount % 100;
  return `${cents < 0 ? '−' : ''}€${(amount - rest) / 100},${rest < 10 ? '0' : ''}${rest}`;
}
