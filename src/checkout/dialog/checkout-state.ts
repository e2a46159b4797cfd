import type { CardStage } from '../../card/card-payment-outcome';
import type { CheckoutSelection } from '../../domain/payments/checkout/checkout-plan';
import type { UserId } from '../../store/permissions/ids';
import type { IconName } from '../../ui/kit/text/icon-glyphs';
import type { AmountValues } from '../rules/checkout-opening';

export type CheckoutStage =
  | { kind: 'amount' }
  | { kind: 'document' }
  /** The cloud takes the money off a gift card. */
  | { kind: 'gift_card'; amountCents: number }
  /** The money is taken, and the disk won't have it yet. */
  | { kind: 'storing' }
  | StoppedStage
  | CardCheckoutStage;

export type CardCheckoutStage = CardWaitStage | CardVerdictStage | UnreachableStage;

/** Something went wrong that the operator has to read. */
export interface StoppedStage {
  kind: 'stopped';
  tone: 'danger' | 'warning';
  icon?: IconName;
  title: string;
  body: string;
  canRetry: boolean;
}

/** The guest is at the card terminal. */
export interface CardWaitStage {
  kind: 'card';
  amountCents: number;
  progress: CardStage;
  phase: 'asking' | 'confirm' | 'waiting';
  /** The terminal has said nothing for a while. */
  isSlow: boolean;
}

/** What became of a charge that nobody waited for any longer. */
export interface CardVerdictStage {
  kind: 'card_verdict';
  verdict: 'not_paid' | 'paid' | 'pending';
  amountCents: number;
  /** There is more of the bill to be paid in equal parts. */
  nextPart: boolean;
}

/** The terminal on the local network doesn't answer, and the operator may key the amount on it. */
export interface UnreachableStage {
  kind: 'unreachable';
  title: string;
  body: string;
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
  /** Chosen in place of the method, until another one is. What is left on the card is read anew after each failure. */
  giftCard: { isChosen: boolean; code: string; failures: number };
  /** Who has approved to give up the order once its pre-bill is printed. */
  discardSigner: UserId | null;
  /** Why the last press did nothing. */
  errorText: string | null;
}
