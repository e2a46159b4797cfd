/*
 * Pins how a checkout request is corrected and carried out. The table gives what was asked, the
 * selection that comes out, the methods offered and the submission; further tests cover vouchers,
 * gift cards and a change of customer.
 */
import { expect, test } from 'vitest';
import {
  checkoutAfterCustomerChange,
  checkoutPlan,
  reconcileCheckoutMethod,
  type CheckoutSelection,
} from './checkout-plan';
import type { CheckoutDocument, PaymentMethod } from '../payment-vocabulary';

const selection = (
  document: CheckoutDocument,
  method: PaymentMethod,
  customerId: string | null = null,
): CheckoutSelection => ({ document, method, customerId });

/**
 * Lists are compared in order, so this also fixes the order in which methods are offered.
 */
const RECEIPT = ['cash', 'card', 'debit', 'gateway'];

// Two corrections can follow from each other: an invoice by checks without a customer becomes a
// receipt, checks aren't offered there, and so the method becomes cash. A pre-bill offers no
// method, which turns card into cash too.
test.each([
  [selection('pre_bill', 'card'), selection('pre_bill', 'cash'), [], { kind: 'print' }],
  [selection('receipt', 'card'), selection('receipt', 'card'), RECEIPT, { kind: 'record', emissionType: 'receipt' }],
  [selection('invoice', 'checks'), selection('receipt', 'cash'), RECEIPT, { kind: 'record', emissionType: 'receipt' }],
  [
    selection('receipt', 'fatturaASeguire', 'c'),
    selection('receipt', 'fatturaASeguire', 'c'),
    [...RECEIPT, 'fatturaASeguire'],
    { kind: 'record', emissionType: 'receipt' },
  ],
  [
    selection('invoice', 'gateway', 'c'),
    selection('invoice', 'gateway', 'c'),
    [...RECEIPT, 'checks', 'bankTransfer'],
    { kind: 'gateway', emissionType: 'invoice' },
  ],
  [
    selection('receipt', 'giftCard'),
    selection('receipt', 'cash'),
    RECEIPT,
    { kind: 'record', emissionType: 'receipt' },
  ],
])('%o is planned as %o', (asked, planned, methods, submission) => {
  const plan = checkoutPlan(asked, { canRedeemVoucher: false });
  expect(plan).toEqual({
    selection: planned,
    documents: [
      { document: 'pre_bill', enabled: true },
      { document: 'receipt', enabled: true },
      { document: 'invoice', enabled: asked.customerId !== null },
    ],
    methods,
    submission,
  });
});

test('vouchers are offered where they can be redeemed, gift cards on receipts alone', () => {
  const plan = checkoutPlan(selection('receipt', 'voucher'), { canRedeemVoucher: true });
  expect(plan.methods).toEqual([...RECEIPT, 'voucher']);
  expect(plan.submission).toEqual({ kind: 'redeem' });
  // The flags are customer, voucher and gift card, in that order. The plan itself never sets the
  // last one, so a gift card in the table above ends as cash.
  expect(reconcileCheckoutMethod('giftCard', 'receipt', true, false, true)).toBe('giftCard');
  expect(reconcileCheckoutMethod('giftCard', 'invoice', true, false, true)).toBe('cash');
});

// In the last case an invoice is preferred, but without a customer the document falls back to
// receipt and bankTransfer to cash.
test.each([
  ['a customer ready for an invoice', selection('receipt', 'card'), 'c', true, selection('invoice', 'card', 'c')],
  ['a customer who is not ready', selection('receipt', 'card'), 'c', false, selection('receipt', 'card', 'c')],
  ['no customer any more', selection('invoice', 'bankTransfer', 'c'), null, true, selection('receipt', 'cash')],
])('after a change to %s', (_, before, customerId, preferInvoice, after) => {
  expect(checkoutAfterCustomerChange(before, customerId, { canRedeemVoucher: false }, preferInvoice)).toEqual(after);
});
