import { parseJson } from '../../domain/json';
import { readCatalogEntitiesByIds } from '../catalogue/catalogue-store';
import type { CatalogRecords } from '../catalogue/records';
import type { LocalDb, SqlValue } from '../local-db';
import { cachedRead } from '../read-cache';
import { houseInstant } from '../server-clock';
import type { CopyOrigin, CopyState } from './records';

/** What the till makes or edits about customers it keeps in `local_customer`, `local_contact` and `local_address`. */
export type CopyKind = 'customer' | 'contact' | 'address';

export interface OwnCopy {
  id: string;
  origin: string;
  /** JSON. */
  fields: string;
  synced_at: string | null;
  refused_rule: string | null;
  /** JSON, as the cloud sent it. */
  refused_detail: string | null;
  /** Of a contact or an address. */
  customer_id?: string;
  /** Of a customer; null on a row of an earlier till. */
  kind?: string | null;
}

/** What the catalogue and the till's own copy say of one record. At least one of them knows it. */
interface Sources<Known> {
  known?: Known;
  copy?: OwnCopy;
  locationId: string;
}

interface Shape<Kind extends CopyKind, Fields, Facts> {
  kind: Kind;
  /** All that people can edit; what isn't given is null. */
  fieldsOf(given: Partial<Fields>): Fields;
  /** The rest of the record. */
  factsOf(sources: Sources<CatalogRecords[Kind]>): Facts;
}

export interface OwnCopyWrite<Fields> {
  id: string;
  locationId: string;
  origin: CopyOrigin;
  /** What it says anew; the rest stays as the till shows it. */
  fields: Partial<Fields>;
}

/** Records as the till sees them: the catalogue's, and in their place or behind them the till's own copies that hold. */
export function seenRecords<Kind extends CopyKind, Fields extends object, Facts extends object>({
  kind,
  fieldsOf,
  factsOf,
}: Shape<Kind, Fields, Facts>) {
  type Known = CatalogRecords[Kind];
  type Seen = { id: string } & CopyState & Facts & Fields;

  function see(id: string, sources: Sources<Known>): Seen {
    const { known, copy } = sources;
    const said = copy ? parseJson(copy.fields) : known;
    return { ...fieldsOf((said ?? {}) as Partial<Fields>), ...factsOf(sources), ...stateOf(copy), id };
  }

  /** The copies come from `readOwnCopies`. */
  function merge(locationId: string, known: readonly Known[], copies: readonly OwnCopy[]): Seen[] {
    const copyOf = new Map(copies.map((copy) => [copy.id, copy]));
    const seen = known.map((record) => see(record.id, { known: record, copy: copyOf.get(record.id), locationId }));
    for (const { id } of known) copyOf.delete(id);
    for (const copy of copyOf.values()) seen.push(see(copy.id, { copy, locationId }));
    return seen;
  }

  /**
   * Oldest first. A copy holds for the whole record until the cloud has confirmed it, while it waits for a person after a
   * refusal, and where the catalogue has no such record.
   */
  const readOwnCopies = (db: LocalDb, locationId: string, which: string, ...params: SqlValue[]): OwnCopy[] =>
    db.all(
      `SELECT * FROM local_${kind} AS copy
        WHERE ${which} AND (synced_at IS NULL OR refused_rule IS NOT NULL OR NOT EXISTS (
          SELECT 1 FROM catalog_entity WHERE kind = '${kind}' AND location_id = ? AND id = copy.id))
        ORDER BY created_at, id`,
      [...params, locationId],
    );

  const readByIds = (db: LocalDb, locationId: string, ids: readonly string[]): Seen[] =>
    merge(
      locationId,
      readCatalogEntitiesByIds(db, kind, locationId, ids),
      readOwnCopies(db, locationId, 'id IN (SELECT value FROM json_each(?))', JSON.stringify(ids)),
    );

  /** Those of the location that own copies hold for: few, and what the catalogue says of them is out of date. */
  const readOwn = (db: LocalDb, locationId: string): readonly Seen[] =>
    cachedRead(db, `own ${kind}:${locationId}`, () =>
      readByIds(db, locationId, idsOf(readOwnCopies(db, locationId, 'location_id = ?', locationId))),
    );

  /** Those that match as they are seen now, among the ones that the catalogue found and those edited here. */
  function readMatching(
    db: LocalDb,
    locationId: string,
    found: readonly Known[],
    matches: (record: Seen) => boolean,
  ): Seen[] {
    const own = readOwn(db, locationId).filter(matches);
    return readByIds(db, locationId, idsOf([...found, ...own])).filter(matches);
  }

  /** Leaves the copy pending. A refusal stays until the cloud accepts something about the record. */
  function write(db: LocalDb, { id, locationId, origin, fields }: OwnCopyWrite<Fields>, ofKind: string): void {
    const column = kind === 'customer' ? 'kind' : 'customer_id';
    const given = Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));
    const edited = fieldsOf({ ...readByIds(db, locationId, [id])[0], ...given } as Partial<Fields>);
    const now = houseInstant();
    db.run(
      `INSERT INTO local_${kind} (id, ${column}, location_id, origin, fields, created_at, updated_at)
        VALUES (?, ?, ?, ?, ?, ?, ?)
        ON CONFLICT (id) DO UPDATE SET ${column} = excluded.${column}, fields = excluded.fields,
          updated_at = excluded.updated_at, synced_at = NULL`,
      [id, ofKind, locationId, origin, JSON.stringify(edited), now, now],
    );
  }

  return { merge, readOwnCopies, readByIds, readOwn, readMatching, write };
}

const stateOf = (copy: OwnCopy | undefined): CopyState =>
  copy
    ? {
        origin: copy.origin === 'server' ? 'server' : 'device',
        pending: copy.synced_at === null,
        syncedAt: copy.synced_at,
        refusedRule: copy.refused_rule,
      }
    : { origin: null, pending: false, syncedAt: null, refusedRule: null };

const idsOf = (records: readonly { id: string }[]) => records.map(({ id }) => id);
