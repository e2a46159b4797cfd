import type { PaymentMode } from '../payment-vocabulary';

export type PaymentModeBlock = 'equal_split_in_progress' | 'paid_by_amount' | 'payments_unknown';

interface PaidSoFar {
  equalSplitInProgress: boolean;
  paidByAmount: boolean;
  /** Another till has just taken money, and this one knows the sum alone. */
  paymentsUnknown?: boolean;
}

/** Whoever pays for dishes or shares has to know which are paid. */
const GOES_ON_FROM_THE_LAST: readonly PaymentMode[] = ['items', 'equal_split'];

export const initialPaymentMode = ({ equalSplitInProgress }: { equalSplitInProgress: boolean }): PaymentMode =>
  equalSplitInProgress ? 'equal_split' : 'full';

/** Once money came in by amount nobody knows which dishes it covers, so they can't be paid one by one any more. */
export function paymentModeBlock(mode: PaymentMode, order: PaidSoFar): PaymentModeBlock | null {
  if (order.paymentsUnknown && GOES_ON_FROM_THE_LAST.includes(mode)) return 'payments_unknown';
  if (mode !== 'items') return null;
  if (order.equalSplitInProgress) return 'equal_split_in_progress';
  return order.paidByAmount ? 'paid_by_amount' : null;
}

/** Typing an amount ends a running split, so the operator confirms it first. */
export const paymentModeConfirmation = (
  current: PaymentMode,
  next: PaymentMode,
  { equalSplitInProgress }: { equalSplitInProgress: boolean },
): 'equal_split_discarded' | null =>
  equalSplitInProgress && next === 'custom' && current !== 'custom' ? 'equal_split_discarded' : null;
