/**
 * Indexes that only make look-ups faster. They belong to no schema version: a till of another release opens the file with or
 * without them, and a new one may be added here at any time.
 */
export const LOOKUP_INDEXES = [
  'CREATE INDEX IF NOT EXISTS outbox_command_settled ON outbox_command (state, updated_at)',
  // Asked at every tap on a product, and a long order has a hundred commands of other kinds.
  `CREATE INDEX IF NOT EXISTS outbox_command_payment ON outbox_command (order_id, kind) WHERE kind = 'recordPayment'`,
  // Looked for after every change, among a week of commands.
  `CREATE INDEX IF NOT EXISTS outbox_command_overpaid ON outbox_command (seq) WHERE rule = 'order_overpaid'`,
  `CREATE INDEX IF NOT EXISTS outbox_command_unseen ON outbox_command (seq)
     WHERE seen_at IS NULL AND rule IS NOT NULL`,
  `CREATE INDEX IF NOT EXISTS catalog_contact_customer ON catalog_entity (location_id, json_extract(payload, '$.customerId'))
     WHERE kind = 'contact'`,
  `CREATE INDEX IF NOT EXISTS card_tx_unknown ON card_tx (started_at) WHERE state = 'unknown'`,
  'CREATE INDEX IF NOT EXISTS card_tx_payment ON card_tx (payment_id)',
  'CREATE INDEX IF NOT EXISTS card_tx_reversal ON card_tx (reversal_of)',
];
