import type { RefusalTable } from '../../domain/commands/refusal-table';

/** What becomes of what was typed about a customer. The form shows it, and whoever corrects it there sends it again. */
export const CUSTOMER_RULES = {
  customer_id_taken: 'cameAbout',
  contact_id_taken: 'cameAbout',
  address_id_taken: 'cameAbout',

  customer_fiscal_duplicate: 'ask',
  customer_type_missing: 'ask',
  customer_type_conflict: 'ask',
  fiscal_identifier_required: 'ask',
  first_name_requires_last_name: 'ask',
  last_name_requires_first_name: 'ask',
  customer_location_ambiguous: 'ask',
  customer_business_mismatch: 'ask',
  customer_already_fiscal: 'ask',
  contact_recipient_required: 'ask',
  address_field_required: 'ask',
  vat_number_invalid: 'ask',
  sdi_recipient_code_invalid: 'ask',

  customer_has_documents: 'giveUp',
  // The office has deleted the record, or made one of two.
  customer_not_found: 'giveUp',
  contact_customer_business_mismatch: 'giveUp',
  contact_address_customer_mismatch: 'giveUp',
  contact_location_mismatch: 'giveUp',
  address_customer_business_mismatch: 'giveUp',
  address_location_mismatch: 'giveUp',
} as const satisfies RefusalTable<string>;

export type CustomerRule = keyof typeof CUSTOMER_RULES;
