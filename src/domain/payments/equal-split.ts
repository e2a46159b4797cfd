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

/** The split that still runs after these payments, given in the order of time. */
export function deriveEqualSplit(orderTotalCents: number, payments: readonly PaymentFacts[]): EqualSplitState | null {
  requireSafeInteger(orderTotalCents, 'orderTotalCents');
  let dueCents = orderTotalCents;
  let split: EqualSplitState | null = null;
  for (const payment of payments) {
    if (!paymentReducesRemaining(payment)) continue;
    requireSafeInteger(payment.amountCents, 'amountCents');
    split = splitAfter(payment, split, dueCents);
    dueCents -= payment.amountCents;
  }
  return split !== null && split.paidParts < split.parts ? split : null;
}

/** What the next shares are taken from. Unlocking a running split divides the rest of the bill anew. */
export const nextEqualSplitBase = (
  running: EqualSplitState | null,
  { unlocked, remainingCents }: { unlocked: boolean; remainingCents: number },
) =>
  running === null || unlocked
    ? { baseCents: remainingCents, paidParts: 0 }
    : { baseCents: running.baseCents, paidParts: running.paidParts };

function splitAfter(payment: PaymentFacts, running: EqualSplitState | null, dueCents: number): EqualSplitState | null {
  const { splitParts: parts, partsCovered } = payment;
  if (payment.mode !== 'equal_split' || parts === null || partsCovered === null) return null;
  if (!isCount(partsCovered, 1) || !isCount(parts, partsCovered)) return null;

  const pays = (split: EqualSplitState) =>
    split.paidParts + partsCovered <= parts && equalSplitAmountCents(split, partsCovered) === payment.amountCents;
  if (running?.parts === parts && pays(running)) return { ...running, paidParts: running.paidParts + partsCovered };
  const renewed = { baseCents: Math.max(0, dueCents), parts, paidParts: 0 };
  return pays(renewed) ? { ...renewed, paidParts: partsCovered } : null;
}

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
