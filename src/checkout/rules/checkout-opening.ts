import type { CheckoutSelection } from '../../domain/payments/checkout/checkout-plan';
import { initialPaymentMode } from '../../domain/payments/checkout/payment-mode-choice';
import type { PaymentFormValues } from '../../domain/payments/checkout/record-payment-input';
import type { EqualSplitState } from '../../domain/payments/equal-split';
import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';

/** How much is paid now, as the operator has typed it so far. */
export type AmountValues = Pick<PaymentFormValues, 'mode' | 'amountInput' | 'splitParts' | 'partsCovered' | 'items'>;

/** What the checkout shows when it opens. */
export interface CheckoutOpening {
  step: 'amount' | 'document';
  amount: AmountValues;
  selection: CheckoutSelection;
}

export function checkoutOpening({
  quickMethod,
  equalSplit,
  customerId,
}: {
  /** Takes the whole bill that way, without asking how much. */
  quickMethod?: PaymentMethod;
  equalSplit: EqualSplitState | null;
  customerId: string | null;
}): CheckoutOpening {
  const split = quickMethod ? null : equalSplit;
  return {
    step: quickMethod ? 'document' : 'amount',
    amount: {
      mode: initialPaymentMode({ equalSplitInProgress: split !== null }),
      amountInput: '',
      splitParts: split ? String(split.parts) : '',
      partsCovered: split ? '1' : '',
      items: [],
    },
    selection: { document: 'receipt', method: quickMethod === 'card' ? 'card' : 'cash', customerId },
  };
}
