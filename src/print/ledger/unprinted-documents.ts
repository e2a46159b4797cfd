import type { LocalDb } from '../../store/local-db';
import { owedReceipts } from './owed-receipts';

/** How many fiscal documents guests never get if this device forgets them now. */
export function unprintedDocuments(db: LocalDb): number {
  const [jobs] = db.all<{ n: number }>(
    `SELECT COUNT(*) AS n FROM print_ledger
      WHERE kind IN ('receipt', 'void') AND status IN ('queued', 'printing', 'failed', 'needs_check')`,
  );
  return jobs!.n + owedReceipts(db).length;
}
