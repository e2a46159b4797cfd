import type { PaymentFormValues } from '../../domain/payments/checkout/record-payment-input';

/** An amount that is settled, on a bill that may have changed since: it is "everything" only while it covers what is due. */
export const formWithAmount = (
  form: PaymentFormValues,
  amountCents: number,
  remainingCents: number,
): PaymentFormValues =>
  amountCents > remainingCents || (form.mode === 'full' && amountCents !== remainingCents)
    ? { ...form, mode: 'custom', amountInput: (amountCents / 100).toFixed(2) }
    : form;
