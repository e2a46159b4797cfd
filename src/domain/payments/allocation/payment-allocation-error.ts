/**
 * Refuses a payment with one error class: callers recognise it by its fixed code and tell the
 * reasons apart by the rule, without reading the message.
 */
export type PaymentAllocationRule =
  | 'no_items'
  | 'negative_residual'
  | 'nothing_to_pay'
  | 'invalid_amount'
  | 'amount_exceeds_residual'
  | 'unsafe_bigint_conversion';

export class PaymentAllocationError extends Error {
  override readonly name = 'PaymentAllocationError';
  readonly code = 'PAYMENT_ALLOCATION_ERROR';
  readonly rule: PaymentAllocationRule;

  constructor(message: string, rule: PaymentAllocationRule) {
    super(message);
    this.rule = rule;
  }
}
