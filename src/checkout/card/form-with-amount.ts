import type { PaymentFormValues } from '../../domain/payments/checkout/record-payment-input';
import type { Bill } from '../dialog/bill';

type Due = Pick<Bill, 'dishes' | 'remainingCents'>;

/** Whether the chosen dishes are still there, and still cost the amount: somebody may have changed one meanwhile. */
function areDishesFor(amountCents: number, { items }: PaymentFormValues, { dishes }: Due): boolean {
  let sumCents = 0;
  for (const { orderItemId, quantity } of items) {
    const payable = dishes.find(({ dish }) => dish.id === orderItemId);
    if (!payable || quantity > payable.available) return false;
    sumCents += payable.dish.unitPriceCents * quantity;
  }
  return sumCents === amountCents;
}

/**
 * An amount that is settled, on a bill that may have changed since: it is "everything" only while it covers what is due,
 * and "these dishes" only while it is their price.
 */
export function formWithAmount(form: PaymentFormValues, amountCents: number, due: Due): PaymentFormValues {
  const isStillMeant =
    amountCents <= due.remainingCents &&
    (form.mode !== 'full' || amountCents === due.remainingCents) &&
    (form.mode !== 'items' || areDishesFor(amountCents, form, due));
  return isStillMeant ? form : { ...form, mode: 'custom', amountInput: (amountCents / 100).toFixed(2) };
}
