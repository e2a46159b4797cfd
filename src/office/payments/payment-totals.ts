import { toSafeCents } from '../../domain/payments/allocation/safe-cents';
import { deriveEqualSplit, paymentReducesRemaining, type PaymentFacts } from '../../domain/payments/equal-split';
import { settlesItsPart } from '../../domain/payments/past-payments';

type WidePayment = Pick<PaymentFacts, 'status' | 'method'> & { amountCents: bigint };
type SplitPayment = Omit<PaymentFacts, 'amountCents'> & { amountCents: bigint; createdAt: string };

/** `coveredCents` is what no payment covers yet, promised ones included. */
export function deriveTotals(orderTotalCents: bigint, payments: readonly WidePayment[]) {
  const sumOf = (counts: (payment: WidePayment) => boolean) =>
    payments.reduce((sum, payment) => (counts(payment) ? sum + payment.amountCents : sum), 0n);
  return {
    paidCents: sumOf(({ status }) => status === 'completed'),
    remainingCents: orderTotalCents - sumOf(paymentReducesRemaining),
    coveredCents: orderTotalCents - sumOf(settlesItsPart),
  };
}

/** The split to offer next: the running one, or `remainingParts` as given when none runs. */
export function deriveSplitSuggestion(
  orderTotalCents: bigint,
  payments: readonly SplitPayment[],
  remainingParts: number,
): { paidParts: number; remainingParts: number; baseCents: number | null } {
  const byTime = [...payments].sort((one, other) => Date.parse(one.createdAt) - Date.parse(other.createdAt));
  const split = deriveEqualSplit(
    toSafeCents('orderTotalCents', orderTotalCents),
    byTime.map((payment) => ({ ...payment, amountCents: toSafeCents('amountCents', payment.amountCents) })),
  );
  if (!split) return { paidParts: 0, remainingParts, baseCents: null };
  return { paidParts: split.paidParts, remainingParts: split.parts - split.paidParts, baseCents: split.baseCents };
}
