import type { CheckoutSelection } from '../../domain/payments/checkout/checkout-plan';
import type { UserId } from '../../store/permissions/ids';
import type { AmountValues } from '../rules/checkout-opening';

export type CheckoutStage = { kind: 'amount' } | { kind: 'document' } | StoppedStage;

/** Something went wrong that the operator has to read. */
export interface StoppedStage {
  kind: 'stopped';
  tone: 'danger' | 'warning';
  title: string;
  body: string;
  canRetry: boolean;
}

/** What the operator has chosen and typed since the checkout opened. */
export interface CheckoutState {
  stage: CheckoutStage;
  amount: AmountValues;
  selection: CheckoutSelection;
  /** What is left of a running split is divided anew. */
  splitUnlocked: boolean;
  /** The goods leave with a delivery note, and are invoiced later. */
  deliveryNote: boolean;
  lotteryCode: string;
  /** Who has approved to give up the order once its pre-bill is printed. */
  discardSigner: UserId | null;
  /** Why the last press did nothing. */
  errorText: string | null;
}
