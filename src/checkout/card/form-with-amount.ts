import type { PaymentFormValues } from '../../domain/payments/checkout/record-payment-input';
import type { Bill } from '../dialog/bill';
import { amountToCharge } from '../rules/amount-modes';

type Due = Pick<Bill, 'dishes' | 'paymentsUnknown' | 'remainingCents'>;

/** Whether the chosen dishes are still to be paid, and still cost the amount: another till may have cashed one meanwhile. */
const areDishesFor = (amountCents: number, form: PaymentFormValues, { dishes, paymentsUnknown, remainingCents }: Due) =>
  !paymentsUnknown &&
  form.items.every(({ orderItemId, quantity }) =>
    dishes.some(({ dish, available }) => dish.id === orderItemId && quantity <= available),
  ) &&
  amountCents ===
    amountToCharge(
      form,
      dishes.map(({ dish }) => dish),
      remainingCents,
    );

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
