import { parseJson } from '../../../domain/json';
import type { FieldWork } from '../../../domain/works/field-work';
import type { LocalDb, SqlValue } from '../../../store/local-db';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { hasUnsettledCommands } from '../../../sync/outbox/queue/outbox-queries';
import { QUEUED } from '../../../sync/outbox/queue/command-state';
import { saveFieldAssets } from './field-assets';
import { withStuckGestures } from './with-stuck-gestures';
import { isWorkInHand } from './works-in-hand';

interface SavedSnapshots {
  saved: number;
  /** The works whose local copy knows more than the snapshot. */
  heldBack: string[];
}

/** Writes what the cloud answered to a question asked at `askedAt`, except over gestures that it can't have seen. */
export function saveFieldWorkSnapshots(
  db: LocalDb,
  locationId: string,
  works: readonly FieldWork[],
  askedAt: string,
  { inWindow, overdueIds = [] }: { inWindow: boolean; overdueIds?: readonly string[] },
): SavedSnapshots {
  const result: SavedSnapshots = { saved: 0, heldBack: [] };
  db.transaction(() => {
    for (const work of works) {
      const listed = [Number(inWindow), Number(overdueIds.includes(work.id))];
      const here = readFieldWork(db, work.id);
      if (here && isFieldWorkHeld(db, work.id, askedAt)) {
        db.run('UPDATE field_work SET in_window = ?, overdue = ? WHERE id = ?', [...listed, work.id]);
        result.heldBack.push(work.id);
        continue;
      }
      const shown = here ? withStuckGestures(db, work, here) : work;
      db.run(
        // The customer is no part of the cloud's answer.
        `INSERT INTO field_work (id, location_id, snapshot, asked_at, planned_start_at, status, in_window, overdue)
          VALUES (?, ?, ?, ?, ?, ?, ?, ?)
          ON CONFLICT (id) DO UPDATE SET location_id = excluded.location_id,
            snapshot = json_set(excluded.snapshot, '$.customer', json(snapshot -> '$.customer')),
            asked_at = excluded.asked_at, planned_start_at = excluded.planned_start_at, status = excluded.status,
            in_window = excluded.in_window, overdue = excluded.overdue`,
        [work.id, locationId, JSON.stringify(shown), askedAt, work.plannedStartAt ?? null, shown.status, ...listed],
      );
      const assets = work.expectedAssets.map(({ assetId, code, shortLinkCode, productId }) => ({
        id: assetId,
        code,
        linkCode: shortLinkCode,
        productId,
      }));
      saveFieldAssets(db, locationId, assets);
      result.saved += 1;
    }
  });
  return result;
}

/**
 * Whether a gesture on the local copy is on its way, or was judged after the cloud was asked, so that the answer may lack it.
 * However much later that was: a clock that is set forward in between makes hours of seconds.
 */
const isFieldWorkHeld = (db: LocalDb, workId: string, askedAt: string): boolean =>
  db.all(
    // The plus keeps SQLite from walking through all lanes by time.
    `SELECT 1 FROM outbox_command WHERE order_id = ?
      AND (state IN ${QUEUED} OR (state IN ('done', 'flagged', 'parked') AND +updated_at >= ?)) LIMIT 1`,
    [workLaneOf(workId), askedAt],
  ).length > 0;

/** Runs in the transaction that also queues what the change tells the cloud. */
export function patchFieldWork(db: LocalDb, workId: string, change: (work: FieldWork) => FieldWork): void {
  const work = readFieldWork(db, workId);
  if (work === null) {
    throw new Error(`field work ${workId} is not in the local copy: an offline gesture needs it`);
  }
  const changed = change(work);
  db.run('UPDATE field_work SET snapshot = ?, status = ?, planned_start_at = ? WHERE id = ?', [
    JSON.stringify(changed),
    changed.status,
    changed.plannedStartAt ?? null,
    workId,
  ]);
}

/**
 * Forgets the location's other works, but for those with gestures that the cloud hasn't taken, or in which somebody is
 * writing. Answers which went.
 */
export function dropFieldWorksExcept(db: LocalDb, locationId: string, ids: readonly string[]): string[] {
  return db.transaction(() => {
    const dropped = db
      .all<{ id: string }>(
        'SELECT id FROM field_work WHERE location_id = ? AND id NOT IN (SELECT value FROM json_each(?))',
        [locationId, JSON.stringify(ids)],
      )
      .map(({ id }) => id)
      .filter((id) => !isWorkInHand(id) && !hasUnsettledCommands(db, workLaneOf(id)));
    for (const id of dropped) db.run('DELETE FROM field_work WHERE id = ?', [id]);
    return dropped;
  });
}

export const readFieldWork = (db: LocalDb, workId: string): FieldWork | null =>
  readWorks(db, 'id = ?', [workId])[0] ?? null;

/** A work with the instant at which the cloud was asked for it. */
export interface FieldWorkCopy {
  work: FieldWork;
  askedAt: string;
}

export function readFieldWorkCopy(db: LocalDb, workId: string): FieldWorkCopy | null {
  const [row] = db.all<{ askedAt: string }>('SELECT asked_at AS askedAt FROM field_work WHERE id = ?', [workId]);
  const work = row && readFieldWork(db, workId);
  return work ? { work, askedAt: row.askedAt } : null;
}

/** Those that are planned to go on at `from` or to start later, but before `to`. */
export const readFieldWorksBetween = (db: LocalDb, locationId: string, from: string, to: string): FieldWork[] =>
  readWorks(db, 'location_id = ? AND planned_start_at < ? ORDER BY planned_start_at, id', [locationId, to]).filter(
    ({ plannedStartAt, plannedEndAt }) => (plannedEndAt ?? plannedStartAt)! >= from,
  );

export const readLocationFieldWorks = (db: LocalDb, locationId: string): FieldWork[] =>
  readWorks(db, 'location_id = ? ORDER BY id', [locationId]);

export const readOverdueFieldWorks = (db: LocalDb, locationId: string): FieldWork[] =>
  readWorks(db, 'location_id = ? AND overdue = 1 ORDER BY planned_start_at, id', [locationId]);

/** One copy that can't be read is left out, and comes back with the next pull. */
const readWorks = (db: LocalDb, which: string, values: readonly SqlValue[]): FieldWork[] =>
  db
    .all<{ snapshot: string }>(`SELECT snapshot FROM field_work WHERE ${which}`, values)
    .map(({ snapshot }) => parseJson(snapshot) as FieldWork | undefined)
    .filter((work) => work !== undefined);
