/*
 * Works out what a checkout may offer and how it is carried out, from the wanted document, method
 * and customer. A request is first reconciled: an impossible document becomes a receipt, then a
 * method not offered with that document becomes cash. The plan derives its documents, methods and
 * submission from the reconciled selection, so they agree with each other. All functions are pure,
 * and the offers come from PAYMENT_METHOD_RULES.
 */
import { PAYMENT_METHOD_RULES } from '../payment-methods';
import {
  CHECKOUT_DOCUMENTS,
  type CheckoutDocument,
  type CheckoutEmissionType,
  type EmissionType,
  type PaymentMethod,
} from '../payment-vocabulary';

export interface CheckoutSelection {
  document: CheckoutDocument;
  method: PaymentMethod;
  customerId: string | null;
}

export interface CheckoutOptions {
  canRedeemVoucher: boolean;
}

/** How the checkout is carried out. */
export type CheckoutSubmission =
  | { kind: 'print' }
  | { kind: 'redeem' }
  | { kind: 'gift_card' }
  | { kind: 'gateway' | 'record'; emissionType: CheckoutEmissionType };

export interface CheckoutPlan {
  selection: CheckoutSelection;
  documents: { document: CheckoutDocument; enabled: boolean }[];
  methods: PaymentMethod[];
  submission: CheckoutSubmission;
}

/**
 * Object.entries types its keys as plain strings, hence the cast. The order of the rules becomes
 * the order in which methods are offered.
 */
const METHODS = Object.entries(PAYMENT_METHOD_RULES) as [PaymentMethod, (typeof PAYMENT_METHOD_RULES)[PaymentMethod]][];

export const paymentOptions = (emissionType: EmissionType, hasCustomer: boolean): PaymentMethod[] =>
  METHODS.flatMap(([method, { offeredWith }]) => {
    const who = offeredWith[emissionType];
    return who === 'anybody' || (who === 'customers' && hasCustomer) ? [method] : [];
  });

export const emissionTypeEnabled = (emissionType: EmissionType, hasCustomer: boolean) =>
  hasCustomer || emissionType !== 'invoice';

export const reconcileEmissionType = (emissionType: EmissionType, hasCustomer: boolean): EmissionType =>
  emissionTypeEnabled(emissionType, hasCustomer) ? emissionType : 'receipt';

export const reconcilePaymentMethod = (
  method: PaymentMethod,
  emissionType: EmissionType,
  hasCustomer: boolean,
): PaymentMethod => offeredOrCash(method, paymentOptions(emissionType, hasCustomer));

export function checkoutSubmission(document: CheckoutDocument, method: PaymentMethod): CheckoutSubmission {
  // This must come first: a pre-bill isn't an emission type, and the return narrows document for
  // the last line.
  if (document === 'pre_bill') return { kind: 'print' };
  const { taken } = PAYMENT_METHOD_RULES[method];
  if (taken === 'redeem' || taken === 'gift_card') return { kind: taken };
  // Ways of taking money that have no submission of their own are simply recorded.
  return { kind: taken === 'gateway' ? taken : 'record', emissionType: document };
}

export const checkoutDocumentEnabled = (document: CheckoutDocument, hasCustomer: boolean) =>
  hasCustomer || document !== 'invoice';

export const reconcileCheckoutDocument = (document: CheckoutDocument, hasCustomer: boolean): CheckoutDocument =>
  checkoutDocumentEnabled(document, hasCustomer) ? document : 'receipt';

export function checkoutMethods(
  document: CheckoutDocument,
  hasCustomer: boolean,
  canRedeemVoucher: boolean,
  allowGiftCard = false,
): PaymentMethod[] {
  // With nothing on offer, reconcileCheckoutMethod gives cash for a pre-bill, whatever was asked.
  if (document === 'pre_bill') return [];
  const methods = paymentOptions(document, hasCustomer);
  // paymentOptions builds a new array on each call, so adding to it doesn't change the rules.
  if (allowGiftCard && document === 'receipt') methods.push('giftCard');
  if (canRedeemVoucher) methods.push('voucher');
  return methods;
}

export const reconcileCheckoutMethod = (
  method: PaymentMethod,
  document: CheckoutDocument,
  hasCustomer: boolean,
  canRedeemVoucher: boolean,
  allowGiftCard = false,
): PaymentMethod => offeredOrCash(method, checkoutMethods(document, hasCustomer, canRedeemVoucher, allowGiftCard));

export function reconcileCheckout(selection: CheckoutSelection, options: CheckoutOptions): CheckoutSelection {
  const { customerId } = selection;
  const hasCustomer = customerId !== null;
  const document = reconcileCheckoutDocument(selection.document, hasCustomer);
  // The method is checked against the corrected document. Checked against the one asked for, an
  // invoice by checks that turns into a receipt would keep checks. Gift cards aren't allowed here,
  // as allowGiftCard stays false.
  const method = reconcileCheckoutMethod(selection.method, document, hasCustomer, options.canRedeemVoucher);
  return { document, method, customerId };
}

export function checkoutAfterCustomerChange(
  selection: CheckoutSelection,
  customerId: string | null,
  options: CheckoutOptions,
  preferInvoice: boolean,
): CheckoutSelection {
  // When the customer is removed, an invoice may still stand here; reconcileCheckout turns it into
  // a receipt.
  const document = customerId && preferInvoice ? 'invoice' : selection.document;
  return reconcileCheckout({ ...selection, document, customerId }, options);
}

export function checkoutPlan(asked: CheckoutSelection, options: CheckoutOptions): CheckoutPlan {
  // Everything below must read this selection and not the one asked for, or the methods could
  // belong to another document.
  const selection = reconcileCheckout(asked, options);
  const hasCustomer = selection.customerId !== null;
  return {
    selection,
    documents: CHECKOUT_DOCUMENTS.map((document) => ({
      document,
      enabled: checkoutDocumentEnabled(document, hasCustomer),
    })),
    methods: checkoutMethods(selection.document, hasCustomer, options.canRedeemVoucher),
    submission: checkoutSubmission(selection.document, selection.method),
  };
}

/**
 * Cash is the answer even when the list doesn't contain it, as with the empty list of a pre-bill.
 */
const offeredOrCash = (method: PaymentMethod, offered: readonly PaymentMethod[]) =>
  offered.includes(method) ? method : 'cash';
