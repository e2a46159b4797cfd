import type { PaymentFormValues } from './record-payment-input';

/** The whole bill in cash, with a receipt. */
export const CASH_FORM: PaymentFormValues = {
  mode: 'full',
  method: 'cash',
  emissionType: 'receipt',
  amountInput: '',
  splitParts: '',
  partsCovered: '',
  items: [],
  customerId: null,
  customerKind: null,
};
