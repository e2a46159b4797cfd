import type { RefusalTable } from '../../domain/commands/refusal-table';

/** What becomes of a gesture on an order when the cloud names this rule. */
export const ORDER_RULES = {
  order_id_taken: 'cameAbout',
  order_item_id_taken: 'cameAbout',

  // The menu has changed since the dish was sold.
  no_price_for_channel: 'sendInAnotherForm',
  invalid_modifier_option: 'sendInAnotherForm',
  modifier_option_not_owned: 'sendInAnotherForm',
  invalid_modifier_selection: 'sendInAnotherForm',
  modifier_line_below_zero: 'sendInAnotherForm',
  till_price_not_accepted: 'sendInAnotherForm',
  till_price_invalid: 'sendInAnotherForm',
  till_vat_rate_invalid: 'sendInAnotherForm',
  till_name_required: 'sendInAnotherForm',
  till_name_not_accepted: 'sendInAnotherForm',
  free_item_vat_rate_invalid: 'sendInAnotherForm',
  product_not_found: 'sendInAnotherForm',

  invalid_quantity: 'ask',
  item_price_invalid: 'ask',
  free_item_name_required: 'ask',
  free_item_price_invalid: 'ask',

  // Somebody else has gone on with the order.
  order_not_open: 'giveUp',
  order_not_found: 'ask',
  order_already_paid: 'giveUp',
  order_reconcile_conflict: 'giveUp',
  order_item_not_found: { others: 'giveUp', removeOrderItem: 'cameAbout' },
  item_already_deleted: { others: 'giveUp', removeOrderItem: 'cameAbout' },
  item_already_paid: 'giveUp',
  item_already_fired: 'giveUp',
  item_change_orphans_discount: 'giveUp',
  item_quantity_below_handled: 'giveUp',
  item_price_not_editable: 'giveUp',
  item_priced_by_option: 'giveUp',
  item_is_a_modifier: 'giveUp',
  item_has_no_product: 'giveUp',

  discount_input_ambiguous: 'giveUp',
  discount_invalid_amount: 'giveUp',
  discount_invalid_percent: 'giveUp',
  discount_exceeds_total: 'giveUp',
  discount_item_not_found: 'giveUp',
  discount_item_not_discountable: 'giveUp',
  discount_on_paid_item: 'giveUp',

  course_not_found: 'giveUp',
  course_has_no_items: 'cameAbout',
  invalid_item_transition: 'sendWhatIsLeft',
  reprint_sheet_choice_required: 'sendInAnotherForm',

  table_occupied: 'giveUp',
  table_not_orderable: { others: 'giveUp', createOrder: 'sendInAnotherForm' },

  order_customer_not_found: 'sendInAnotherForm',
  order_address_not_found: 'sendInAnotherForm',
  delivery_zone_not_found: 'sendInAnotherForm',
  delivery_zone_archived: 'sendInAnotherForm',
  delivery_fee_already_paid: 'sendWhatIsLeft',
  delivery_fee_not_removable: 'giveUp',
  delivery_not_applicable: 'giveUp',
} as const satisfies RefusalTable<string>;

export type OrderRule = keyof typeof ORDER_RULES;
