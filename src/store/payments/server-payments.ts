import type { ServerPayment } from '../../api/operations/payments/payments';
import { parseJson } from '../../domain/json';
import type { ItemPick } from '../../domain/payments/checkout/item-picks';
import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';
import type { LocalPayment } from './local-payment';

/** A payment of an order as the cloud lists it, wherever it was taken. */
export type ServerOrderPayment = Omit<ServerPayment, 'lines'> & { items: readonly ItemPick[] };

interface ServerCopy {
  payments: readonly ServerOrderPayment[];
  fetchedAt: string;
}

/** Null when the cloud was never asked, or when its answer can't be read any more. */
export const readServerCopy = (db: LocalDb, orderId: string): ServerCopy | null =>
  cachedRead(db, `server-payments:${orderId}`, () => {
    const sql = 'SELECT payments, fetched_at AS fetchedAt FROM server_order_payments WHERE order_id = ?';
    const row = db.all<{ payments: string; fetchedAt: string }>(sql, [orderId])[0];
    const payments = row && parseJson(row.payments);
    return Array.isArray(payments) ? { payments, fetchedAt: row!.fetchedAt } : null;
  });

export const readServerOrderPayments = (db: LocalDb, orderId: string): readonly ServerOrderPayment[] | null =>
  readServerCopy(db, orderId)?.payments ?? null;

/**
 * The same list again writes nothing: a write would make every screen read its data anew. It does when the order was told
 * since, or that would count as the newer word from then on.
 */
export function replaceServerOrderPayments(
  db: LocalDb,
  orderId: string,
  payments: readonly ServerOrderPayment[],
  at: string,
): void {
  const text = JSON.stringify(payments);
  const isSame = `SELECT 1 FROM server_order_payments AS list LEFT JOIN work_order ON work_order.id = list.order_id
    WHERE list.order_id = ? AND payments = ? AND (paid_cents_asked_at > fetched_at) IS NOT TRUE`;
  if (db.all(isSame, [orderId, text]).length > 0) return;
  db.run(
    `INSERT INTO server_order_payments (order_id, payments, fetched_at) VALUES (?, ?, ?)
      ON CONFLICT (order_id) DO UPDATE SET payments = excluded.payments, fetched_at = excluded.fetched_at`,
    [orderId, text, at],
  );
}

/** Every id under which the cloud knows these payments: its own ones, and those that the tills gave them. */
export function serverPaymentKeys(payments: readonly ServerOrderPayment[]): Set<string> {
  const keys = new Set<string>();
  for (const { id, idempotencyKey } of payments) {
    keys.add(id);
    if (idempotencyKey !== null) keys.add(idempotencyKey);
  }
  return keys;
}

export const isKnownToServer = (
  { id, serverPaymentId }: Pick<LocalPayment, 'id' | 'serverPaymentId'>,
  keys: ReadonlySet<string>,
) => keys.has(id) || (serverPaymentId !== null && keys.has(serverPaymentId));
