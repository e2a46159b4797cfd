import { newId } from '../../platform/random/new-id';
import type { LocalDb } from '../local-db';
import { houseInstant } from '../server-clock';

/** Notes that the cloud adds the order up differently. The row keeps its id while that lasts: the office knows it by it. */
export function recordDivergence(db: LocalDb, orderId: string, localCents: number, serverCents: number): void {
  const now = houseInstant();
  db.transaction(() => {
    const oldest = db.all<{ id: string }>(
      'SELECT id FROM divergence WHERE order_id = ? ORDER BY observed_at, id LIMIT 1',
      [orderId],
    )[0];
    const id = oldest?.id ?? newId();
    db.run('DELETE FROM divergence WHERE order_id = ? AND id <> ?', [orderId, id]);
    db.run(
      `INSERT INTO divergence (id, order_id, local_total_cents, server_total_cents, observed_at) VALUES (?, ?, ?, ?, ?)
        ON CONFLICT (id) DO UPDATE SET local_total_cents = excluded.local_total_cents,
          server_total_cents = excluded.server_total_cents, observed_at = excluded.observed_at`,
      [id, orderId, localCents, serverCents, now],
    );
  });
}

export function clearDivergence(db: LocalDb, orderId: string): void {
  db.run('DELETE FROM divergence WHERE order_id = ?', [orderId]);
}
