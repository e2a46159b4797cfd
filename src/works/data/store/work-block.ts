import { parseJsonList } from '../../../domain/json';
import type { LocalDb } from '../../../store/local-db';

/** Whoever leaves works open past their deadline may change only those until they are closed. */
export interface WorkBlock {
  blocked: boolean;
  overdueIds: string[];
}

export function saveWorkBlock(db: LocalDb, locationId: string, { blocked, overdueIds }: WorkBlock, askedAt: string) {
  db.run('INSERT OR REPLACE INTO field_work_block (location_id, blocked, overdue_ids, asked_at) VALUES (?, ?, ?, ?)', [
    locationId,
    Number(blocked),
    JSON.stringify(overdueIds),
    askedAt,
  ]);
}

/** Null until the cloud was asked once. */
export function readWorkBlock(db: LocalDb, locationId: string): WorkBlock | null {
  const [row] = db.all<{ blocked: number; overdue_ids: string }>(
    'SELECT blocked, overdue_ids FROM field_work_block WHERE location_id = ?',
    [locationId],
  );
  return row ? { blocked: row.blocked === 1, overdueIds: parseJsonList(row.overdue_ids) as string[] } : null;
}
