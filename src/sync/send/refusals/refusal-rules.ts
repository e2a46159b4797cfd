import { GraphqlRequestError } from '../../../api/graphql-executor';

/** Reads the rule that was broken, where it is one that this version knows how to settle. */
const ruleReader =
  <Rule extends string>(code: string, rules: readonly Rule[]) =>
  (error: unknown): Rule | null => {
    if (!(error instanceof GraphqlRequestError) || error.code !== code) return null;
    return rules.find((rule) => rule === error.extensions?.rule) ?? null;
  };

export const paymentRefusalOf = ruleReader('PAYMENTS_VALIDATION_ERROR', [
  'payment_id_taken',
  'charged_amount_exceeds_residual',
  'charged_amount_mismatch',
  'delivery_note_requires_invoice_to_follow',
  'invoice_to_follow_requires_fiscal_id',
  'lottery_code_invalid',
]);

const ORDERS = 'ORDERS_VALIDATION_ERROR';

export const domainRuleOf = ruleReader(ORDERS, [
  'order_id_taken',
  'no_price_for_channel',
  'invalid_modifier_option',
  'modifier_option_not_owned',
  'invalid_modifier_selection',
  'modifier_line_below_zero',
  'till_price_not_accepted',
  'till_price_invalid',
  'till_vat_rate_invalid',
  'till_name_required',
  'till_name_not_accepted',
  'invalid_quantity',
  'item_price_invalid',
  'order_item_id_taken',
  'order_not_open',
  'order_not_found',
  'order_item_not_found',
  'delivery_fee_not_removable',
  'item_already_paid',
  'item_change_orphans_discount',
  'item_quantity_below_handled',
  'item_price_not_editable',
  'item_priced_by_option',
  'item_is_a_modifier',
  'item_already_deleted',
  'item_has_no_product',
  'order_already_paid',
  'order_reconcile_conflict',
  'item_already_fired',
  'free_item_name_required',
  'free_item_price_invalid',
  'free_item_vat_rate_invalid',
  'discount_input_ambiguous',
  'discount_invalid_amount',
  'discount_invalid_percent',
  'discount_exceeds_total',
  'discount_item_not_found',
  'discount_item_not_discountable',
  'discount_on_paid_item',
  'course_not_found',
  'course_has_no_items',
  'invalid_item_transition',
  'reprint_sheet_choice_required',
  'order_customer_not_found',
  'order_address_not_found',
  'delivery_not_applicable',
  'delivery_zone_not_found',
  'delivery_zone_archived',
  'delivery_fee_already_paid',
]);

export const tableRefusalOf = ruleReader(ORDERS, ['table_occupied']);

const RECEIPTS = 'RECEIPT_PRINT_VALIDATION_ERROR';

export const receiptUploadRefusalOf = ruleReader(RECEIPTS, [
  'receipt_not_requested',
  'receipt_not_printed_in_location',
  'receipt_fiscal_numbers_missing',
  'receipt_fiscal_numbers_conflict',
  'receipt_discarded',
]);

export const digitalCopyRefusalOf = ruleReader(RECEIPTS, [
  'digital_copy_source_invalid',
  'digital_copy_url_invalid',
  'digital_copy_content_type_invalid',
  'digital_copy_encoding_invalid',
  'digital_copy_too_large',
]);
