import type { LocalDb } from '../local-db';
import type { CopyKind } from './seen-records';

/** The cloud has all that the copy says. */
export function markSynced(db: LocalDb, kind: CopyKind, id: string, at: string): void {
  db.run(`UPDATE local_${kind} SET synced_at = ?, refused_rule = NULL, refused_detail = NULL WHERE id = ?`, [at, id]);
}

export function markRefused(db: LocalDb, kind: CopyKind, id: string, rule: string, detail: unknown = null): void {
  db.run(`UPDATE local_${kind} SET refused_rule = ?, refused_detail = ? WHERE id = ?`, [
    rule,
    detail === null ? null : JSON.stringify(detail),
    id,
  ]);
}
