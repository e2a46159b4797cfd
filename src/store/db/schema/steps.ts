import type { LocalDb } from '../../local-db';
import { createSchema } from './create-schema';
import { joinQuantityCorrections } from './join-quantity-corrections';

type Step = (db: LocalDb) => void;

const execute =
  (...statements: string[]): Step =>
  (db) => {
    for (const statement of statements) db.exec(statement);
  };

const addColumns = (table: string, ...columns: string[]): Step =>
  execute(...columns.map((column) => `ALTER TABLE ${table} ADD COLUMN ${column}`));

const inOrder =
  (...parts: Step[]): Step =>
  (db) => {
    for (const part of parts) part(db);
  };

/**
 * How a till's file became what it is, oldest first. A file remembers only how many of these it has been through, so a
 * released step never changes and never moves: whatever is new goes at the end.
 */
export const SCHEMA_STEPS: readonly Step[] = [
  /* 0 */ createSchema,

  /* 1 */ inOrder(
    addColumns('work_order', 'note TEXT', 'paid_cents INTEGER'),
    addColumns('work_order_item', 'note TEXT', 'course_printed_at TEXT'),
    addColumns('outbox_command', 'rule TEXT'),
    execute(`CREATE TABLE IF NOT EXISTS local_setting (
      key TEXT PRIMARY KEY NOT NULL,
      value TEXT NOT NULL
    )`),
  ),

  /* 2 */ execute(
    `CREATE TABLE IF NOT EXISTS print_ledger (
      id TEXT PRIMARY KEY NOT NULL,
      kind TEXT NOT NULL,
      subject_id TEXT NOT NULL,
      printer_id TEXT,
      status TEXT NOT NULL,
      amount_cents INTEGER,
      payload TEXT NOT NULL,
      fiscal_number TEXT,
      z_rep_number TEXT,
      fiscal_date TEXT,
      printer_serial TEXT,
      error TEXT,
      attempts INTEGER NOT NULL DEFAULT 0,
      job_at TEXT NOT NULL,
      created_at TEXT NOT NULL,
      updated_at TEXT NOT NULL,
      completed_at TEXT
    )`,
    // One job per document, however often it is asked for.
    'CREATE UNIQUE INDEX IF NOT EXISTS ledger_by_subject ON print_ledger (kind, subject_id)',
    'CREATE INDEX IF NOT EXISTS ledger_by_status ON print_ledger (status)',
  ),

  /* 3 */ inOrder(
    addColumns('work_order', 'previous_id TEXT'),
    execute('CREATE INDEX IF NOT EXISTS work_order_by_previous_id ON work_order (previous_id)'),
  ),

  /* 4 */ addColumns('print_ledger', 'uploaded_at TEXT', 'upload_error TEXT'),

  /* 5 */ execute(
    `CREATE TABLE IF NOT EXISTS card_tx (
      id TEXT PRIMARY KEY NOT NULL,
      pos_id TEXT NOT NULL,
      kind TEXT NOT NULL,
      reversal_of TEXT,
      order_id TEXT,
      amount_cents INTEGER NOT NULL,
      state TEXT NOT NULL,
      result_code TEXT,
      auth_code TEXT,
      masked_pan TEXT,
      stan TEXT,
      terminal_id TEXT,
      print_text TEXT,
      decline_reason TEXT,
      unknown_reason TEXT,
      resolved_by TEXT,
      resolved_at TEXT,
      started_at TEXT NOT NULL,
      updated_at TEXT NOT NULL
    )`,
    'CREATE INDEX IF NOT EXISTS card_tx_by_pos_state ON card_tx (pos_id, state)',
    'CREATE INDEX IF NOT EXISTS card_tx_by_started_at ON card_tx (started_at)',
    // Money goes back to a card once, whatever the screens believe.
    `CREATE UNIQUE INDEX IF NOT EXISTS card_tx_one_approved_reversal ON card_tx (reversal_of)
      WHERE kind = 'reversal' AND state = 'approved'`,
  ),

  /* 6 */ execute(
    `CREATE TABLE IF NOT EXISTS device_issue (
      id TEXT PRIMARY KEY NOT NULL,
      source TEXT NOT NULL,
      source_key TEXT NOT NULL,
      first_seen_at TEXT NOT NULL,
      reported_at TEXT
    )`,
    'CREATE UNIQUE INDEX IF NOT EXISTS device_issue_by_source ON device_issue (source, source_key)',
  ),

  /* 7 */ execute(
    `CREATE TABLE IF NOT EXISTS local_payment (
      id TEXT PRIMARY KEY NOT NULL,
      order_id TEXT NOT NULL,
      location_id TEXT NOT NULL,
      amount_cents INTEGER NOT NULL,
      method TEXT NOT NULL,
      emission_type TEXT NOT NULL,
      customer_id TEXT,
      card_tx_id TEXT,
      server_payment_id TEXT,
      synced_at TEXT,
      document_at TEXT,
      created_at TEXT NOT NULL
    )`,
    'CREATE INDEX IF NOT EXISTS local_payment_by_order ON local_payment (order_id, created_at)',
  ),

  /* 8 */ execute(
    `CREATE TABLE IF NOT EXISTS local_customer (
      id TEXT PRIMARY KEY NOT NULL,
      location_id TEXT NOT NULL,
      origin TEXT NOT NULL,
      fields TEXT NOT NULL,
      created_at TEXT NOT NULL,
      updated_at TEXT NOT NULL,
      synced_at TEXT,
      refused_rule TEXT,
      refused_detail TEXT
    )`,
    'CREATE INDEX IF NOT EXISTS local_customer_by_location ON local_customer (location_id)',
  ),

  /* 9 */ inOrder(
    addColumns('local_payment', 'refused_rule TEXT', 'refused_at TEXT', 'refused_command_id TEXT'),
    execute(`CREATE INDEX IF NOT EXISTS local_payment_by_refusal ON local_payment (refused_command_id)
      WHERE refused_rule IS NOT NULL`),
  ),

  /* 10 */ addColumns('local_payment', 'lines TEXT'),

  /* 11 */ addColumns('work_order_item', 'primary_department_ids TEXT', 'secondary_department_ids TEXT'),

  /* 12 */ addColumns('print_ledger', 'admitted_at TEXT'),

  /* 13 */ addColumns('print_ledger', 'urgent_at TEXT'),

  /* 14 */ execute(
    'CREATE INDEX IF NOT EXISTS ledger_awaiting_upload ON print_ledger (status, uploaded_at, kind, created_at)',
    'CREATE INDEX IF NOT EXISTS ledger_by_completion ON print_ledger (status, kind, completed_at)',
    `CREATE TABLE IF NOT EXISTS print_ledger_status_count (
      status TEXT PRIMARY KEY NOT NULL,
      n INTEGER NOT NULL
    )`,
    'DELETE FROM print_ledger_status_count',
    `INSERT INTO print_ledger_status_count (status, n)
      SELECT status, COUNT(*) FROM print_ledger GROUP BY status`,
    `CREATE TRIGGER IF NOT EXISTS print_ledger_count_insert AFTER INSERT ON print_ledger
    BEGIN
      INSERT INTO print_ledger_status_count (status, n) VALUES (NEW.status, 1)
        ON CONFLICT (status) DO UPDATE SET n = n + 1;
    END`,
    `CREATE TRIGGER IF NOT EXISTS print_ledger_count_update AFTER UPDATE OF status ON print_ledger
    WHEN OLD.status IS NOT NEW.status
    BEGIN
      UPDATE print_ledger_status_count SET n = n - 1 WHERE status = OLD.status;
      INSERT INTO print_ledger_status_count (status, n) VALUES (NEW.status, 1)
        ON CONFLICT (status) DO UPDATE SET n = n + 1;
    END`,
    `CREATE TRIGGER IF NOT EXISTS print_ledger_count_delete AFTER DELETE ON print_ledger
    BEGIN
      UPDATE print_ledger_status_count SET n = n - 1 WHERE status = OLD.status;
    END`,
  ),

  /* 15 */ inOrder(
    addColumns(
      'work_order',
      'customer_id TEXT',
      'customer_name TEXT',
      'customer_phone TEXT',
      'address_id TEXT',
      'scheduled_at TEXT',
      'expected_at TEXT',
      'delivery_street TEXT',
      'delivery_house_number TEXT',
      'delivery_postal_code TEXT',
      'delivery_city TEXT',
      'delivery_province TEXT',
      'delivery_notes TEXT',
      'delivery_zone_id TEXT',
    ),
    addColumns('local_customer', 'kind TEXT'),
    createCustomerDetail('local_contact'),
    createCustomerDetail('local_address'),
    addColumns('outbox_command', 'waits_for_lane TEXT'),
  ),

  /* 16 */ execute(
    `CREATE TABLE IF NOT EXISTS local_call (
      id TEXT PRIMARY KEY NOT NULL,
      at TEXT NOT NULL,
      phone_number TEXT NOT NULL,
      customer_id TEXT,
      outcome TEXT NOT NULL
    )`,
    'CREATE INDEX IF NOT EXISTS local_call_by_at ON local_call (at)',
  ),

  /* 17 */ execute(`CREATE TABLE IF NOT EXISTS server_order_payments (
    order_id TEXT PRIMARY KEY NOT NULL,
    payments TEXT NOT NULL,
    fetched_at TEXT NOT NULL
  )`),

  /* 18 */ addColumns('work_order', 'paid_cents_asked_at TEXT'),

  /* 19 */ inOrder(
    addColumns('card_tx', 'payment_id TEXT', 'processor_tx_id TEXT', 'record_dismissed_at TEXT'),
    execute('CREATE INDEX IF NOT EXISTS local_payment_by_card_tx ON local_payment (card_tx_id)'),
    // Charges taken before a charge could name its payment would all look unregistered: the alert looks only past them.
    (db) => {
      db.run(`INSERT OR IGNORE INTO local_setting (key, value)
        SELECT 'unregisteredCardAfterRowid', CAST(COALESCE(MAX(rowid), 0) AS TEXT) FROM card_tx`);
    },
  ),

  /* 20 */ inOrder(
    addColumns('outbox_command', 'actor_user_id TEXT', 'forwarding_terminal_id TEXT'),
    execute(
      `CREATE TABLE IF NOT EXISTS printed_command (
        command_id TEXT PRIMARY KEY NOT NULL,
        printed_at TEXT NOT NULL,
        source TEXT NOT NULL
      )`,
      `CREATE TABLE IF NOT EXISTS server_order_snapshot (
        order_id TEXT PRIMARY KEY NOT NULL,
        updated_at TEXT NOT NULL,
        json TEXT NOT NULL
      )`,
    ),
  ),

  /* 21 */ addColumns('work_order', 'origin TEXT'),

  /* 22 */ inOrder(addColumns('local_payment', 'lottery_code TEXT'), addColumns('print_ledger', 'completed_by TEXT')),

  /* 23 */ execute(`CREATE TABLE IF NOT EXISTS till_account_permission (
    user_id TEXT NOT NULL,
    location_id TEXT NOT NULL,
    keys_json TEXT NOT NULL,
    synced_at TEXT NOT NULL,
    PRIMARY KEY (user_id, location_id)
  )`),

  /* 24 */ addColumns('outbox_command', 'signer_user_id TEXT', 'signer_token TEXT'),

  /* 25 */ inOrder(
    addColumns('print_ledger', 'digital_copy_failed_at TEXT', 'digital_copy_error TEXT'),
    execute('CREATE INDEX IF NOT EXISTS ledger_digital_copy_failed ON print_ledger (digital_copy_failed_at)'),
  ),

  /* 26 */ inOrder(
    addColumns('print_ledger', 'digital_copy_pending_since TEXT'),
    execute('CREATE INDEX IF NOT EXISTS ledger_digital_copy_pending ON print_ledger (digital_copy_pending_since)'),
  ),

  /* 27 */ execute(
    'CREATE INDEX IF NOT EXISTS ledger_last_on_printer ON print_ledger (printer_id, status, completed_at)',
    'CREATE INDEX IF NOT EXISTS ledger_queued_recent ON print_ledger (status, job_at)',
    'CREATE INDEX IF NOT EXISTS work_order_by_status_age ON work_order (status, local_updated_at)',
    'CREATE INDEX IF NOT EXISTS outbox_command_by_order ON outbox_command (order_id)',
    'CREATE INDEX IF NOT EXISTS card_tx_by_order ON card_tx (order_id)',
  ),

  /* 28 */ addColumns('work_order', 'kitchen_release_at TEXT'),

  /* 29 */ addColumns('outbox_command', 'interrupted_sends INTEGER'),

  /* 30 */ execute(`CREATE TABLE IF NOT EXISTS office_request (
    request_id TEXT PRIMARY KEY NOT NULL,
    issue_id TEXT NOT NULL,
    action TEXT NOT NULL,
    command_id TEXT,
    outcome TEXT NOT NULL,
    discarded_along INTEGER,
    kept_in_lane INTEGER,
    till_discarded_at TEXT,
    applied_at TEXT NOT NULL,
    answered_at TEXT,
    retry_failed_answered_at TEXT
  )`),

  /* 31 */ addColumns('print_ledger', 'needs_check_cause TEXT'),

  /* 32 */ addColumns('device_issue', 'reported_terminal_id TEXT'),

  /* 33 */ addColumns('print_ledger', 'sent_at TEXT', 'void_of_z INTEGER', 'void_of_number INTEGER'),

  /* 34 */ addColumns('print_ledger', 'server_close_reason TEXT'),

  /* 35 */ execute(
    `CREATE TABLE IF NOT EXISTS field_work (
      id TEXT PRIMARY KEY,
      location_id TEXT NOT NULL,
      snapshot TEXT NOT NULL,
      asked_at TEXT NOT NULL,
      planned_start_at TEXT,
      status TEXT NOT NULL,
      in_window INTEGER NOT NULL,
      overdue INTEGER NOT NULL
    )`,
    'CREATE INDEX IF NOT EXISTS field_work_by_start ON field_work (location_id, planned_start_at)',
    `CREATE TABLE IF NOT EXISTS field_work_asset (
      id TEXT PRIMARY KEY,
      location_id TEXT NOT NULL,
      code TEXT NOT NULL,
      link_code TEXT,
      product_id TEXT,
      payload TEXT NOT NULL,
      UNIQUE (location_id, code)
    )`,
    'CREATE INDEX IF NOT EXISTS field_work_asset_by_link ON field_work_asset (location_id, link_code)',
    `CREATE TABLE IF NOT EXISTS field_work_media (
      id TEXT PRIMARY KEY,
      location_id TEXT NOT NULL,
      work_id TEXT NOT NULL,
      local_uri TEXT NOT NULL,
      content_type TEXT NOT NULL,
      size INTEGER NOT NULL,
      asset_type TEXT NOT NULL,
      s3_key TEXT,
      created_at TEXT NOT NULL
    )`,
    `CREATE TABLE IF NOT EXISTS field_work_block (
      location_id TEXT PRIMARY KEY,
      blocked INTEGER NOT NULL,
      overdue_ids TEXT NOT NULL,
      asked_at TEXT NOT NULL
    )`,
  ),

  /* 36 */ addColumns('outbox_command', 'told_at TEXT', 'made_by_user_id TEXT'),

  /* 37 */ joinQuantityCorrections,

  /* 38 */ inOrder(
    addColumns('outbox_command', 'seen_at TEXT', 'facts TEXT'),
    // Nobody wants to hear of last year's evenings.
    execute(`UPDATE outbox_command SET seen_at = updated_at WHERE rule IS NOT NULL AND state IN ('done', 'discarded')`),
  ),
];

/** Contacts and addresses live the same life as the customers they belong to, in tables of one shape. */
function createCustomerDetail(table: 'local_contact' | 'local_address'): Step {
  return execute(
    `CREATE TABLE IF NOT EXISTS ${table} (
      id TEXT PRIMARY KEY NOT NULL,
      customer_id TEXT NOT NULL,
      location_id TEXT NOT NULL,
      origin TEXT NOT NULL,
      fields TEXT NOT NULL,
      created_at TEXT NOT NULL,
      updated_at TEXT NOT NULL,
      synced_at TEXT,
      refused_rule TEXT,
      refused_detail TEXT
    )`,
    `CREATE INDEX IF NOT EXISTS ${table}_by_customer ON ${table} (customer_id)`,
    `CREATE INDEX IF NOT EXISTS ${table}_by_location ON ${table} (location_id)`,
  );
}
