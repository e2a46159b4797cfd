import type { LocalDb } from '../../store/local-db';
import type { OrderSnapshot } from './order-snapshot';

/** Keeps the latest order that the cloud is known to agree with; an older one, arriving late, changes nothing. */
export function saveServerSnapshot(db: LocalDb, snapshot: OrderSnapshot): void {
  db.run(
    `INSERT INTO server_order_snapshot (order_id, updated_at, json) VALUES (?, ?, ?)
      ON CONFLICT (order_id) DO UPDATE SET updated_at = excluded.updated_at, json = excluded.json
      WHERE excluded.updated_at > server_order_snapshot.updated_at`,
    [snapshot.id, snapshot.updatedAt, JSON.stringify(snapshot)],
  );
}

/** Whether a snapshot of this instant would be news. */
export function serverSnapshotIsStale(db: LocalDb, orderId: string, updatedAt: string): boolean {
  const sql = 'SELECT 1 FROM server_order_snapshot WHERE order_id = ? AND updated_at >= ?';
  return db.all(sql, [orderId, updatedAt]).length === 0;
}

export function readServerSnapshot(db: LocalDb, orderId: string): OrderSnapshot | null {
  const [row] = db.all<{ json: string }>('SELECT json FROM server_order_snapshot WHERE order_id = ?', [orderId]);
  return row ? (JSON.parse(row.json) as OrderSnapshot) : null;
}
