import { compareText } from '../../domain/text-order';
import type { LocalDb, SqlValue } from '../local-db';
import { ALL_RECORDS, catalogueMark, renewRead } from './catalogue-memo';
import { atOnce, type Pausable } from './pauses';
import type { CatalogKind, CatalogRecords } from './records';

export interface CatalogueRow<Kind extends CatalogKind> {
  id: string;
  payload: CatalogRecords[Kind];
}

interface Changes {
  written: [id: string, payload: string][];
  gone: string[];
}

/** A new content of a kind, compared with the stored one. */
export interface Replacement {
  changes: number;
  write(syncedAt: string): void;
}

const ROWS_PER_READ = 250;
const ROWS_PER_INSERT = 100;

/** Does most of the work of `replaceCatalog` without writing anything, so that it needs no transaction. */
export function* prepareReplacement<Kind extends CatalogKind>(
  db: LocalDb,
  kind: Kind,
  locationId: string,
  rows: readonly CatalogueRow<Kind>[],
): Pausable<Replacement> {
  // In the order of the index: it then grows at its end, and readers get the records as the database would give them.
  const inOrder = [...rows].sort((a, b) => compareText(a.id, b.id));
  const mark = catalogueMark(db, kind, locationId);
  const changes = yield* compareWithStored(db, kind, locationId, inOrder);
  return {
    changes: changes.written.length + changes.gone.length,
    write: (syncedAt) => {
      const isCurrent = catalogueMark(db, kind, locationId) === mark;
      const current = isCurrent ? changes : atOnce(compareWithStored(db, kind, locationId, inOrder));
      writeChanges(db, kind, locationId, current, syncedAt);
      renewRead(db, kind, locationId, ALL_RECORDS, () => inOrder.map(({ payload }) => payload));
    },
  };
}

function* compareWithStored<Kind extends CatalogKind>(
  db: LocalDb,
  kind: Kind,
  locationId: string,
  rows: readonly CatalogueRow<Kind>[],
): Pausable<Changes> {
  const wanted = new Map<string, string>();
  for (const { id, payload } of rows) {
    if (wanted.has(id)) throw new Error(`The catalogue has two rows ${id} of the kind ${kind}`);
    wanted.set(id, JSON.stringify(payload));
    if (wanted.size % ROWS_PER_INSERT === 0) yield;
  }
  const gone: string[] = [];
  for (let after = ''; ; yield) {
    const stored = db.all<{ id: string; payload: string }>(
      `SELECT id, payload FROM catalog_entity WHERE kind = ? AND location_id = ? AND id > ? ORDER BY id LIMIT ?`,
      [kind, locationId, after, ROWS_PER_READ],
    );
    for (const { id, payload } of stored) {
      const text = wanted.get(id);
      if (text === undefined) gone.push(id);
      else if (text === payload) wanted.delete(id);
    }
    if (stored.length < ROWS_PER_READ) return { written: [...wanted], gone };
    after = stored.at(-1)!.id;
  }
}

function writeChanges(db: LocalDb, kind: string, locationId: string, { written, gone }: Changes, syncedAt: string) {
  if (gone.length > 0) {
    db.run(`DELETE FROM catalog_entity WHERE kind = ? AND location_id = ? AND id IN (SELECT value FROM json_each(?))`, [
      kind,
      locationId,
      JSON.stringify(gone),
    ]);
  }
  for (let start = 0; start < written.length; start += ROWS_PER_INSERT) {
    const batch = written.slice(start, start + ROWS_PER_INSERT);
    const values: SqlValue[] = [];
    for (const [id, payload] of batch) values.push(kind, id, locationId, payload, syncedAt);
    db.run(
      `INSERT INTO catalog_entity (kind, id, location_id, payload, synced_at)
        VALUES ${Array(batch.length).fill('(?, ?, ?, ?, ?)').join(', ')}
        ON CONFLICT (kind, location_id, id) DO UPDATE SET payload = excluded.payload, synced_at = excluded.synced_at`,
      values,
    );
  }
}
