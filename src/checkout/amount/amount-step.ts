import type { CheckoutView } from '../dialog/checkout-view';
import type { AmountValues } from '../rules/checkout-opening';

/** What every way of saying the amount works with. */
export interface AmountStepProps {
  view: CheckoutView;
  /** Changes what is stored, which may be newer than what was drawn. */
  onEdit(edit: (values: AmountValues) => Partial<AmountValues>): void;
}

export interface StepAmountProps extends AmountStepProps {
  onUnlockSplit(): void;
}
