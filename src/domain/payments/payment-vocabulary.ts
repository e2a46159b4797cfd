/** What the checkout can hand the guest, in the order of its tiles. A pre-bill records no payment. */
export const CHECKOUT_DOCUMENTS = ['pre_bill', 'receipt', 'invoice'] as const;
export type CheckoutDocument = (typeof CHECKOUT_DOCUMENTS)[number];

/** The fiscal document that a recorded payment carries. */
export const EMISSION_TYPES = ['invoice', 'none', 'receipt'] as const;
export type EmissionType = (typeof EMISSION_TYPES)[number];
/** A payment taken at the till always has a document. */
export type CheckoutEmissionType = Exclude<EmissionType, 'none'>;

export const PAYMENT_METHODS = [
  'bankTransfer',
  'card',
  'cash',
  'checks',
  'debit',
  'fatturaASeguire',
  'gateway',
  'giftCard',
  'voucher',
] as const;
export type PaymentMethod = (typeof PAYMENT_METHODS)[number];

export const PAYMENT_MODES = ['custom', 'equal_split', 'full', 'items'] as const;
export type PaymentMode = (typeof PAYMENT_MODES)[number];

/** The modes in the order in which the checkout offers them. */
export const SELECTABLE_PAYMENT_MODES: readonly PaymentMode[] = ['full', 'custom', 'equal_split', 'items'];

// The test beside this file fails as soon as the cloud's schema knows a method or a mode that isn't listed here.
export const PAYMENT_METHODS_ARE_COMPLETE = true;
export const PAYMENT_MODES_ARE_COMPLETE = true;
