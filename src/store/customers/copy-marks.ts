import type { LocalDb } from '../local-db';
import type { CopyKind } from './seen-records';

type CustomerSyncedListener = () => void;

const listeners = new Set<CustomerSyncedListener>();

/** Told each time the cloud confirms a customer, in the middle of the transaction that notes it. */
export function subscribeCustomerSynced(listener: CustomerSyncedListener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** The cloud has all that the copy says. */
export function markSynced(db: LocalDb, kind: CopyKind, id: string, at: string): void {
  db.run(`UPDATE local_${kind} SET synced_at = ?, refused_rule = NULL, refused_detail = NULL WHERE id = ?`, [at, id]);
  if (kind !== 'customer') return;
  for (const listener of listeners) {
    try {
      listener();
    } catch {
      // Whoever only wants to know must not undo what was done.
    }
  }
}

export function markRefused(db: LocalDb, kind: CopyKind, id: string, rule: string, detail: unknown = null): void {
  db.run(`UPDATE local_${kind} SET refused_rule = ?, refused_detail = ? WHERE id = ?`, [
    rule,
    detail === null ? null : JSON.stringify(detail),
    id,
  ]);
}
