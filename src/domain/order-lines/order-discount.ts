/*
 * Works out how much of a discount each VAT rate carries, and refuses one that the order cannot
 * hold. Lines are summed into a gross per rate, from which the base keeps only rates with
 * something left to discount. A percent is turned into cents on that base, a fixed amount is taken
 * as it is, and the total is then split in proportion to the base. Money is bigint throughout,
 * except inside the split, where it passes through checked plain numbers. Refusals come back as
 * values with a reason, while arguments that break a precondition throw a RangeError.
 */
import { allocateCents } from '../money/cents';
import { parseHundredths } from '../money/typed-number';
import { grossOf, type OrderItemType, type OrderItemView } from './order-item';

export type DiscountLine = Pick<OrderItemView, 'vatRate' | 'unitPriceCents' | 'quantity'> & { type?: OrderItemType };

export type DiscountRequest = { kind: 'percent'; percentBasisPoints: number } | { kind: 'amount'; amountCents: bigint };

export interface DiscountShare {
  vatRate: number;
  amountCents: bigint;
}

/**
 * The refusals carry the figures that were compared, so a caller can tell the user how far off the
 * request was.
 */
export type DiscountAllocation =
  | { ok: true; totalCents: bigint; shares: DiscountShare[] }
  | { ok: false; reason: 'rounds_to_zero' }
  | { ok: false; reason: 'exceeds_order_gross'; totalCents: bigint }
  | { ok: false; reason: 'exceeds_rate_gross'; vatRate: number; amountCents: bigint; capCents: bigint };

/**
 * 100%, as one percent is 100 basis points.
 */
const MAX_PERCENT_BASIS_POINTS = 10_000;

export function grossByRate(lines: readonly DiscountLine[]): Map<number, bigint> {
  const gross = new Map<number, bigint>();
  // Discount lines have a negative price, so they lower the gross of their own rate: 1100 and -600
  // at rate 10 leave 500.
  for (const line of lines) gross.set(line.vatRate, (gross.get(line.vatRate) ?? 0n) + grossOf(line));
  return gross;
}

/** What a discount can be taken off at each rate, lowest rate first. A gift card is money, not a sale. */
export function discountBaseByRate(lines: readonly DiscountLine[]): Map<number, bigint> {
  const gross = grossByRate(lines.filter((line) => line.type !== 'gift_card'));
  // A rate at zero or below could not take a share and would be a bad weight in the split. A Map
  // keeps insertion order, so this sort also decides the order of the weights and of the resulting
  // shares.
  return new Map([...gross].filter(([, cents]) => cents > 0n).sort(([a], [b]) => a - b));
}

export function totalDiscountBase(base: ReadonlyMap<number, bigint>): bigint {
  let total = 0n;
  for (const cents of base.values()) total += cents;
  return total;
}

export function discountFromPercent(baseCents: bigint, percentBasisPoints: number): bigint {
  if (!Number.isInteger(percentBasisPoints)) {
    throw new RangeError(`percentBasisPoints must be an integer, got ${percentBasisPoints}`);
  }
  // Bigint division cuts toward zero, so adding half the divisor rounds to the nearest cent only
  // from zero up: -123.8 would become -123.
  if (baseCents < 0n) throw new RangeError(`baseCents must be >= 0, got ${baseCents}`);
  // 1235 cents at 1000 basis points: (1,235,000 + 5,000) / 10,000 = 124, so 123.5 goes up.
  return (baseCents * BigInt(percentBasisPoints) + 5_000n) / 10_000n;
}

/** Each rate carries its part of the discount; the cents that don't divide go to the largest remainders. */
export function splitDiscountByRate(totalDiscountCents: bigint, base: ReadonlyMap<number, bigint>): DiscountShare[] {
  if (totalDiscountCents < 0n) throw new RangeError(`totalDiscountCents must be >= 0, got ${totalDiscountCents}`);
  // An empty base gives no shares even for a positive total; allocateOrderDiscount relies on this
  // to detect a scope that can carry nothing.
  if (base.size === 0 || totalDiscountCents === 0n) return [];
  const weights = [...base].map(([rate, cents]) => toSafeInteger(cents, `discount base for rate ${rate}`));
  const amounts = allocateCents(toSafeInteger(totalDiscountCents, 'totalDiscountCents'), weights);
  // The keys come in the same order as the weights above, which is what ties amounts[place] to its
  // rate. Rates whose part came to zero are left out.
  return [...base.keys()]
    .map((vatRate, place) => ({ vatRate, amountCents: BigInt(amounts[place]!) }))
    .filter((share) => share.amountCents > 0n);
}

function toSafeInteger(cents: bigint, name: string): number {
  const value = Number(cents);
  // A bigint beyond the range may be rounded by Number(), but it never rounds back into the safe
  // range, so checking the converted value is enough.
  if (!Number.isSafeInteger(value)) throw new RangeError(`${name} is outside the safe integer range: ${cents}`);
  return value;
}

/** `scopeLines` are the lines that the discount is meant for; the whole order when left out. */
export function allocateOrderDiscount({
  orderLines,
  scopeLines,
  request,
}: {
  orderLines: readonly DiscountLine[];
  scopeLines?: readonly DiscountLine[];
  request: DiscountRequest;
}): DiscountAllocation {
  const orderBase = discountBaseByRate(orderLines);
  const scopeBase = scopeLines ? discountBaseByRate(scopeLines) : orderBase;
  const totalCents =
    request.kind === 'percent'
      ? discountFromPercent(totalDiscountBase(scopeBase), request.percentBasisPoints)
      : request.amountCents;
  // A fixed amount of zero or less ends here too, so the split below is not reached with a
  // negative total.
  if (totalCents <= 0n) return { ok: false, reason: 'rounds_to_zero' };
  // The limit is the whole order even when there is a scope; too much for the scope's own rates
  // shows up in the loop below.
  if (totalCents > totalDiscountBase(orderBase)) return { ok: false, reason: 'exceeds_order_gross', totalCents };

  const shares = splitDiscountByRate(totalCents, scopeBase);
  // Nothing in the scope can carry the amount: an "ok" would promise the guest a discount that no line takes off.
  if (shares.length === 0) return { ok: false, reason: 'rounds_to_zero' };
  for (const { vatRate, amountCents } of shares) {
    // The cap comes from the order, not the scope, because discounts already at this rate count
    // against it. With 1000 in scope and -400 elsewhere at the same rate, a share of 800 is
    // refused at a cap of 600.
    const capCents = orderBase.get(vatRate) ?? 0n;
    if (amountCents > capCents) return { ok: false, reason: 'exceeds_rate_gross', vatRate, amountCents, capCents };
  }
  return { ok: true, totalCents, shares };
}

/** The rates at which a change would leave more discount than sales. */
export function ratesOrphanedByChange(before: readonly DiscountLine[], after: readonly DiscountLine[]): number[] {
  const grossBefore = grossByRate(before);
  // Only a rate that goes from zero or more to below zero is reported, and a rate with no lines
  // before counts as zero. Gift cards are included here, unlike in the discount base.
  return [...grossByRate(after)]
    .filter(([rate, cents]) => cents < 0n && (grossBefore.get(rate) ?? 0n) >= 0n)
    .map(([rate]) => rate)
    .sort((a, b) => a - b);
}

/** Reads a typed percent: "10", "12,5 %". */
export function parsePercentToBasisPoints(
  text: string,
): { ok: true; basisPoints: number } | { ok: false; rule: 'discount_invalid_percent' } {
  // Trailing spaces must go first, or the sign in "12,5 % " would not be at the end and would
  // stay.
  const basisPoints = parseHundredths(text.trimEnd().replace(/%$/, ''));
  return basisPoints !== null && basisPoints <= MAX_PERCENT_BASIS_POINTS
    ? { ok: true, basisPoints }
    : { ok: false, rule: 'discount_invalid_percent' };
}
