import { parseJson } from '../../domain/json';
import { log } from '../../platform/log';
import type { LocalDb, SqlValue } from '../local-db';
import { ALL_RECORDS, catalogueRead } from './catalogue-memo';
import { atOnce } from './pauses';
import type { CatalogKind, CatalogRecords } from './records';
import { prepareReplacement, type CatalogueRow } from './replacement';

/** Makes `rows` all there is of the kind at the location. Rows that were already so are left alone. */
export function replaceCatalog<Kind extends CatalogKind>(
  db: LocalDb,
  kind: Kind,
  locationId: string,
  rows: readonly CatalogueRow<Kind>[],
  syncedAt: string,
): void {
  db.transaction(() => atOnce(prepareReplacement(db, kind, locationId, rows)).write(syncedAt));
}

/** Every record of the kind at the location, by row id. */
export const readCatalog = <Kind extends CatalogKind>(
  db: LocalDb,
  kind: Kind,
  locationId: string,
): readonly CatalogRecords[Kind][] =>
  catalogueRead(db, kind, locationId, ALL_RECORDS, () => select(db, kind, locationId, 'ORDER BY id'));

/** What `shape` makes of all records of the kind; `view` tells it from the other shapes of them. */
export const readCatalogAs = <Kind extends CatalogKind, Shape>(
  db: LocalDb,
  kind: Kind,
  locationId: string,
  view: string,
  shape: (records: readonly CatalogRecords[Kind][]) => Shape,
): Shape => catalogueRead(db, kind, locationId, view, () => shape(readCatalog(db, kind, locationId)));

export const readCatalogEntity = <Kind extends CatalogKind>(
  db: LocalDb,
  kind: Kind,
  locationId: string,
  id: string,
): CatalogRecords[Kind] | null => select(db, kind, locationId, 'AND id = ?', id)[0] ?? null;

export const readCatalogEntitiesByIds = <Kind extends CatalogKind>(
  db: LocalDb,
  kind: Kind,
  locationId: string,
  ids: readonly string[],
): CatalogRecords[Kind][] =>
  ids.length === 0
    ? []
    : select(db, kind, locationId, 'AND id IN (SELECT value FROM json_each(?))', JSON.stringify(ids));

/** The records whose text at the JSON path matches the LIKE pattern, by row id. */
export const readCatalogWhereJsonLike = <Kind extends CatalogKind>(
  db: LocalDb,
  kind: Kind,
  locationId: string,
  jsonPath: string,
  pattern: string,
): CatalogRecords[Kind][] =>
  select(db, kind, locationId, 'AND json_extract(payload, ?) LIKE ? ORDER BY id', jsonPath, pattern);

const select = <Kind extends CatalogKind>(
  db: LocalDb,
  kind: Kind,
  locationId: string,
  condition: string,
  ...params: SqlValue[]
): CatalogRecords[Kind][] =>
  recordsOf(
    db.all<{ payload: string }>(`SELECT payload FROM catalog_entity WHERE kind = ? AND location_id = ? ${condition}`, [
      kind,
      locationId,
      ...params,
    ]),
    kind,
    locationId,
  );

export const recordsOf = <Kind extends CatalogKind>(
  rows: readonly { payload: string }[],
  kind: Kind,
  locationId: string,
): CatalogRecords[Kind][] =>
  rows.flatMap(({ payload }) => {
    const record = parseJson(payload);
    if (record !== undefined) return [record as CatalogRecords[Kind]];
    // It counts as absent, and the next download writes it anew.
    log.error('catalogo: riga illeggibile, lasciata fuori', kind, locationId);
    return [];
  });

export function catalogCount(db: LocalDb, kind: CatalogKind, locationId: string): number {
  return db.all<{ n: number }>('SELECT COUNT(*) AS n FROM catalog_entity WHERE kind = ? AND location_id = ?', [
    kind,
    locationId,
  ])[0]!.n;
}

/** When one of the location's rows of the kind was written; null when it has none, as before any download. */
export function catalogSyncedAt(db: LocalDb, kind: CatalogKind, locationId: string): string | null {
  const row = db.all<{ synced_at: string }>(
    'SELECT synced_at FROM catalog_entity WHERE kind = ? AND location_id = ? LIMIT 1',
    [kind, locationId],
  )[0];
  return row?.synced_at ?? null;
}
