import { explainingAction, heldAction, type Explain } from './action-kinds';
import { REGISTER_BUTTON_LABELS } from './button-label';
import type { RegisterActions } from './register-action';
import type { RegisterActionFacts } from './register-actions';

export interface NewButtonsInput extends Pick<RegisterActionFacts, 'canPay' | 'railOffReason' | 'checkoutOffReason'> {
  handlers: {
    /** Null leaves the customer to the checkout. */
    openInvoice(customerId: string | null): void;
    clearOrder(): void;
    scan(): void;
    /** Not for somebody who can't use them. */
    coupon?(): void;
    explain: Explain;
  };
}

/** The buttons that only the layouts of a business have a place for. */
export function buildNewButtonActions(input: NewButtonsInput): RegisterActions {
  const { canPay, railOffReason, checkoutOffReason, handlers } = input;
  const { openInvoice, clearOrder, scan, coupon, explain } = handlers;
  return {
    clear_order: explainingAction(
      { reason: railOffReason, press: clearOrder },
      { explain, title: REGISTER_BUTTON_LABELS.clear_order },
    ),
    scan: { onPress: scan, offBehaviour: 'explain' },
    ...(coupon && { coupon: { onPress: coupon, offBehaviour: 'explain' } }),
    ...(canPay && { invoice: heldAction({ reason: checkoutOffReason, press: () => openInvoice(null) }) }),
  };
}
