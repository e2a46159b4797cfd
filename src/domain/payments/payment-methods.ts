import type { EmissionType, PaymentMethod } from './payment-vocabulary';

interface MethodRules {
  /** Into the drawer, over the card terminal, or later by an invoice; the others are paid in the cloud, each in its way. */
  taken: 'drawer' | 'terminal' | 'later' | 'gateway' | 'redeem' | 'gift_card';
  isElectronic: boolean;
  /** The money comes later. */
  isDeferred: boolean;
  /** Who may choose it with which document. Vouchers and gift cards have conditions of their own. */
  offeredWith: Partial<Record<EmissionType, 'anybody' | 'customers'>>;
}

const ALWAYS = { receipt: 'anybody', invoice: 'anybody' } as const;

/** What each way to pay brings with it, in the order of the checkout's tiles. */
export const PAYMENT_METHOD_RULES: Record<PaymentMethod, MethodRules> = {
  cash: { taken: 'drawer', isElectronic: false, isDeferred: false, offeredWith: { ...ALWAYS, none: 'anybody' } },
  card: { taken: 'terminal', isElectronic: true, isDeferred: false, offeredWith: ALWAYS },
  debit: { taken: 'terminal', isElectronic: true, isDeferred: false, offeredWith: ALWAYS },
  gateway: { taken: 'gateway', isElectronic: true, isDeferred: false, offeredWith: ALWAYS },
  checks: { taken: 'drawer', isElectronic: false, isDeferred: false, offeredWith: { invoice: 'anybody' } },
  bankTransfer: { taken: 'drawer', isElectronic: false, isDeferred: false, offeredWith: { invoice: 'anybody' } },
  fatturaASeguire: { taken: 'later', isElectronic: false, isDeferred: true, offeredWith: { receipt: 'customers' } },
  giftCard: { taken: 'gift_card', isElectronic: false, isDeferred: false, offeredWith: {} },
  voucher: { taken: 'redeem', isElectronic: false, isDeferred: true, offeredWith: {} },
};

export const bringsMoneyLater = (method: PaymentMethod): boolean => PAYMENT_METHOD_RULES[method]?.taken === 'later';
