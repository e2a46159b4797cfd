/*
 * Narrows the shared checkout plan to what a till does: it redeems no vouchers, offers only the
 * methods it can record, and ends in either printing or recording. The same method test picks the
 * fallback and filters the list, so the two can't disagree.
 */
import {
  checkoutAfterCustomerChange,
  checkoutPlan,
  checkoutSubmission,
  type CheckoutPlan,
  type CheckoutSelection,
  type CheckoutSubmission,
} from '../../domain/payments/checkout/checkout-plan';
import type { CheckoutEmissionType, PaymentMethod, PaymentMode } from '../../domain/payments/payment-vocabulary';

export type TillSubmission = { kind: 'print' } | { kind: 'record'; emissionType: CheckoutEmissionType };

/** What the checkout offers, and what its main button does. */
export interface TillCheckoutPlan extends Omit<CheckoutPlan, 'submission'> {
  submission: TillSubmission;
}

const NO_VOUCHERS = { canRedeemVoucher: false };

/**
 * The question is put for a receipt, whatever document is selected.
 */
export const isTillMethod = (method: PaymentMethod): boolean => checkoutSubmission('receipt', method).kind === 'record';

export function tillCheckoutPlan(selection: CheckoutSelection): TillCheckoutPlan {
  // The method is replaced before the plan is built, so that the rest of the plan is worked out
  // for cash as well.
  const method = isTillMethod(selection.method) ? selection.method : 'cash';
  const plan = checkoutPlan({ ...selection, method }, NO_VOUCHERS);
  return { ...plan, methods: plan.methods.filter(isTillMethod), submission: tillSubmission(plan.submission) };
}

function tillSubmission(submission: CheckoutSubmission): TillSubmission {
  if (submission.kind === 'print') return submission;
  if (submission.kind === 'record') return { kind: 'record', emissionType: submission.emissionType };
  // A kind that the till has no action for stops here instead of reaching the main button.
  throw new Error(`till checkout: unexpected submission ${submission.kind}`);
}

export const tillAfterCustomerChange = (
  selection: CheckoutSelection,
  customerId: string | null,
  isReadyForInvoice: boolean,
): CheckoutSelection => checkoutAfterCustomerChange(selection, customerId, NO_VOUCHERS, isReadyForInvoice);

/** The goods of a delivery note are invoiced later, all together. */
export const offersDeliveryNote = ({ submission, selection }: TillCheckoutPlan, mode: PaymentMode): boolean =>
  submission.kind === 'record' && selection.method === 'fatturaASeguire' && mode === 'full';
