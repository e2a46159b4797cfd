import type { RefusalTable } from '../../domain/commands/refusal-table';

/** What becomes of a payment: the money is in the drawer and the receipt printed, so none of them is ever given up. */
export const PAYMENT_RULES = {
  charged_amount_exceeds_residual: 'sendWhatIsLeft',
  charged_amount_mismatch: 'sendInAnotherForm',
  order_item_not_found: 'sendInAnotherForm',
  customer_not_found: 'sendInAnotherForm',
  lottery_code_invalid: 'sendInAnotherForm',
  delivery_note_requires_invoice_to_follow: 'sendInAnotherForm',

  // Guests have paid twice, or what they paid for has ended.
  item_already_paid: 'ask',
  order_not_open: 'ask',
  order_not_found: 'ask',
  payment_id_taken: 'ask',

  invoice_customer_required: 'ask',
  invoice_to_follow_requires_fiscal_id: 'ask',
} as const satisfies RefusalTable<string>;

export type PaymentRule = keyof typeof PAYMENT_RULES;
