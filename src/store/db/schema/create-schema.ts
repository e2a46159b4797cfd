import type { LocalDb } from '../../local-db';

const FIRST_RELEASE = [
  `CREATE TABLE IF NOT EXISTS catalog_entity (
    kind TEXT NOT NULL,
    id TEXT NOT NULL,
    location_id TEXT NOT NULL,
    payload TEXT NOT NULL,
    synced_at TEXT NOT NULL,
    PRIMARY KEY (kind, location_id, id)
  )`,
  `CREATE TABLE IF NOT EXISTS work_order (
    id TEXT PRIMARY KEY NOT NULL,
    location_id TEXT NOT NULL,
    table_id TEXT,
    channel TEXT NOT NULL,
    people INTEGER NOT NULL,
    status TEXT NOT NULL,
    display_number TEXT,
    server_updated_at TEXT,
    local_updated_at TEXT NOT NULL,
    created_at TEXT NOT NULL
  )`,
  `CREATE TABLE IF NOT EXISTS work_order_item (
    id TEXT PRIMARY KEY NOT NULL,
    order_id TEXT NOT NULL REFERENCES work_order (id) ON DELETE CASCADE,
    parent_id TEXT,
    type TEXT NOT NULL,
    status TEXT NOT NULL,
    product_id TEXT,
    name TEXT NOT NULL,
    unit_price_cents INTEGER NOT NULL,
    quantity INTEGER NOT NULL,
    vat_rate_basis_points INTEGER NOT NULL,
    sort_index INTEGER NOT NULL
  )`,
  'CREATE INDEX IF NOT EXISTS item_by_order ON work_order_item (order_id, sort_index)',
  `CREATE TABLE IF NOT EXISTS outbox_command (
    seq INTEGER PRIMARY KEY AUTOINCREMENT,
    id TEXT NOT NULL UNIQUE,
    kind TEXT NOT NULL,
    order_id TEXT,
    variables TEXT NOT NULL,
    occurred_at TEXT NOT NULL,
    state TEXT NOT NULL,
    attempts INTEGER NOT NULL DEFAULT 0,
    last_error TEXT,
    updated_at TEXT NOT NULL
  )`,
  'CREATE INDEX IF NOT EXISTS outbox_next ON outbox_command (state, order_id, seq)',
  `CREATE TABLE IF NOT EXISTS divergence (
    id TEXT PRIMARY KEY NOT NULL,
    order_id TEXT NOT NULL,
    local_total_cents INTEGER NOT NULL,
    server_total_cents INTEGER NOT NULL,
    observed_at TEXT NOT NULL
  )`,
];

export function createSchema(db: LocalDb): void {
  db.transaction(() => {
    for (const statement of FIRST_RELEASE) db.exec(statement);
  });
}
