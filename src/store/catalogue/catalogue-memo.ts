import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';
import type { CatalogKind } from './records';

/** SQLite itself marks each write to the catalogue: it misses no writer, and takes a mark back with a rollback. */
const WATCH = [
  'CREATE TEMP TABLE catalogue_mark (kind TEXT, location_id TEXT, mark TEXT)',
  `INSERT INTO catalogue_mark VALUES ('', '', hex(randomblob(8)))`,
  ...[
    ['INSERT', 'NEW'],
    ['UPDATE', 'NEW'],
    ['DELETE', 'OLD'],
  ].map(
    ([event, row]) => `CREATE TEMP TRIGGER catalogue_mark_${event} AFTER ${event} ON main.catalog_entity BEGIN
      DELETE FROM catalogue_mark WHERE kind = ${row}.kind AND location_id = ${row}.location_id;
      INSERT INTO catalogue_mark VALUES (${row}.kind, ${row}.location_id, hex(randomblob(8)));
    END`,
  ),
];

const placeOf = (kind: string, locationId: string) => `${kind}:${locationId}`;
const UNTOUCHED = placeOf('', '');

/** Another text after each write to the rows of the kind at the location. */
export function catalogueMark(db: LocalDb, kind: CatalogKind, locationId: string): string {
  const marks = cachedRead(
    db,
    'catalogue-marks',
    () => new Map(readMarks(db).map((row) => [placeOf(row.kind, row.location_id), row.mark])),
  );
  return marks.get(placeOf(kind, locationId)) ?? marks.get(UNTOUCHED)!;
}

const isWatched = (db: LocalDb) => db.all(`SELECT 1 FROM temp.sqlite_master WHERE name = 'catalogue_mark'`).length > 0;

function readMarks(db: LocalDb) {
  const read = () => db.all<{ kind: string; location_id: string; mark: string }>('SELECT * FROM temp.catalogue_mark');
  try {
    return read();
  } catch (error) {
    if (isWatched(db)) throw error;
    // This connection never asked before, or it first asked in a transaction that was rolled back.
    db.transaction(() => {
      for (const statement of WATCH) db.exec(statement);
    });
    return read();
  }
}

/** The view that holds the records of a kind as they are stored. */
export const ALL_RECORDS = 'records';

interface Memo {
  mark: string;
  value: unknown;
}

const memos = new WeakMap<LocalDb, Map<string, Memo>>();

/**
 * The answer of `read`, kept until rows of the kind are written at the location. Every tap writes an order line, and a
 * menu of thousands of products takes too long to parse to be forgotten each time. Everybody gets the same record or
 * list, so nobody may change it.
 */
export function catalogueRead<T>(db: LocalDb, kind: CatalogKind, locationId: string, view: string, read: () => T): T {
  let known = memos.get(db);
  if (!known) memos.set(db, (known = new Map()));
  const key = `${view}:${placeOf(kind, locationId)}`;
  const mark = catalogueMark(db, kind, locationId);
  db.tables.noteRead(['catalog_entity']);
  const memo = known.get(key);
  if (memo?.mark === mark) return memo.value as T;
  const value = read();
  known.set(key, { mark, value });
  return value;
}

/** Spares whoever has read the kind before the next read, when a writer already holds what it would answer. */
export function renewRead(
  db: LocalDb,
  kind: CatalogKind,
  locationId: string,
  view: string,
  answer: () => unknown,
): void {
  const memo = memos.get(db)?.get(`${view}:${placeOf(kind, locationId)}`);
  const mark = catalogueMark(db, kind, locationId);
  if (memo && memo.mark !== mark) Object.assign(memo, { mark, value: answer() });
}
