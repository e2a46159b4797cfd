/** A bill split in equal parts, read each time from the payments so that every till sees the same split. */
export interface EqualSplitState {
  baseCents: number;
  parts: number;
  paidParts: number;
}

export interface PaymentFacts {
  mode: string;
  status: string;
  method: string;
  amountCents: number;
  splitParts: number | null;
  partsCovered: number | null;
}

/** A voucher settles its part of the bill at once; an invoice to follow leaves it due. */
export const paymentReducesRemaining = ({ status, method }: Pick<PaymentFacts, 'status' | 'method'>) =>
  status === 'completed' || (status === 'deferred' && method === 'voucher');

/** The shares differ by a cent at most, and the first ones are the larger. */
export function equalSplitShares(baseCents: number, parts: number): number[] {
  requireSplit(baseCents, parts);
  return Array.from({ length: parts }, (_, part) => centsOfParts(baseCents, parts, part, part + 1));
}

export function equalSplitAmountCents({ baseCents, parts, paidParts }: EqualSplitState, partsNow: number): number {
  if (!isCount(partsNow, 1)) throw new RangeError('partsNow must be an integer >= 1');
  if (!isCount(paidParts, 0)) throw new RangeError('paidParts must be an integer >= 0');
  if (paidParts + partsNow > parts) throw new RangeError('paidParts + partsNow must not exceed parts');
  requireSplit(baseCents, parts);
  return centsOfParts(baseCents, parts, paidParts, paidParts + partsNow);
}

/**
 * The split that still runs after these payments, given in the order of time. What is ordered or sent back meanwhile is
 * shared by those who are still to pay.
 */
export function deriveEqualSplit(orderTotalCents: number, payments: readonly PaymentFacts[]): EqualSplitState | null {
  requireSafeInteger(orderTotalCents, 'orderTotalCents');
  let dueCents = orderTotalCents;
  let split: PaidSplit | null = null;
  for (const payment of payments) {
    if (!paymentReducesRemaining(payment)) continue;
    requireSafeInteger(payment.amountCents, 'amountCents');
    split = splitAfter(payment, split, dueCents);
    dueCents -= payment.amountCents;
  }
  return split !== null && split.paidParts < split.parts && dueCents > 0 ? sharedByRest(split, dueCents) : null;
}

function sharedByRest({ parts, paidParts, paidCents }: PaidSplit, dueCents: number): EqualSplitState {
  const left = parts - paidParts;
  const asBegun = { baseCents: paidCents + dueCents, parts, paidParts };
  if (equalSplitAmountCents(asBegun, left) === dueCents) return asBegun;
  return { baseCents: paidParts * Math.ceil(dueCents / left) + dueCents, parts, paidParts };
}

/** What the next shares are taken from. Unlocking a running split divides the rest of the bill anew. */
export const nextEqualSplitBase = (
  running: EqualSplitState | null,
  { unlocked, remainingCents }: { unlocked: boolean; remainingCents: number },
) =>
  running === null || unlocked
    ? { baseCents: remainingCents, paidParts: 0 }
    : { baseCents: running.baseCents, paidParts: running.paidParts };

/** What the payments tell of a split. */
interface PaidSplit {
  parts: number;
  paidParts: number;
  paidCents: number;
  /** What a part cost when the last one was paid. */
  shareCents: number;
}

function splitAfter(payment: PaymentFacts, running: PaidSplit | null, dueCents: number): PaidSplit | null {
  const { splitParts: parts, partsCovered, amountCents } = payment;
  if (payment.mode !== 'equal_split' || parts === null || partsCovered === null) return null;
  if (!isCount(partsCovered, 1) || !isCount(parts, partsCovered)) return null;

  const shareCents = amountCents / partsCovered;
  const goesOn =
    running?.parts === parts &&
    running.paidParts + partsCovered <= parts &&
    !isDividedAnew(running, shareCents, dueCents);
  const before = goesOn ? running : { paidParts: 0, paidCents: 0 };
  const paidParts = before.paidParts + partsCovered;
  return { parts, paidParts, paidCents: before.paidCents + amountCents, shareCents };
}

/**
 * Whether the rest was divided into as many parts as the whole bill before. Only the price of a part tells. The bill may have
 * changed before this payment or after it, so what was due is known by the last part or by the bill as it stands now.
 */
function isDividedAnew({ parts, paidParts, shareCents }: PaidSplit, nowCents: number, dueCents: number): boolean {
  const isShare = (cents: number) => Math.abs(nowCents - cents) < ODD_CENTS;
  const leftCents = shareCents * (parts - paidParts);
  return !isShare(shareCents) && (isShare(leftCents / parts) || isShare(dueCents / parts));
}

/** Shares of one split differ by less, and so does a share that is worked out from another. */
const ODD_CENTS = 2;

/** The sum of the shares from one part up to another, however many parts there are. */
function centsOfParts(baseCents: number, parts: number, from: number, to: number): number {
  const oddCents = baseCents % parts;
  const evenShare = (baseCents - oddCents) / parts;
  const oddParts = Math.min(to, Math.abs(oddCents)) - Math.min(from, Math.abs(oddCents));
  return evenShare * (to - from) + Math.sign(oddCents) * oddParts;
}

const isCount = (value: number, least: number) => Number.isSafeInteger(value) && value >= least;

function requireSafeInteger(cents: number, name: string): void {
  if (!Number.isSafeInteger(cents)) throw new RangeError(`${name} must be a safe integer`);
}

function requireSplit(baseCents: number, parts: number): void {
  requireSafeInteger(baseCents, 'baseCents');
  if (!isCount(parts, 1)) throw new RangeError('parts must be an integer >= 1');
}
