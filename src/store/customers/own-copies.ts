import type { LocalDb, SqlValue } from '../local-db';
import { parseJson } from '../settings/parse-json';
import type { CopyOrigin, CopyState } from './records';

/** What the till creates or edits about a customer is kept in `local_customer`, `local_contact` and `local_address`. */
export type CopyKind = 'customer' | 'contact' | 'address';

export interface OwnCopyRow {
  id: string;
  origin: string;
  /** JSON. */
  fields: string;
  synced_at: string | null;
  refused_rule: string | null;
}

/** A contact or an address. */
export interface OwnDetailRow extends OwnCopyRow {
  customer_id: string;
}

/**
 * The till's own copies that hold at the location, oldest first. A copy stands for the whole record until the cloud has
 * confirmed it, while it waits for a person after a refusal, and where the catalogue has no such record.
 */
export const readOwnCopies = <Row extends OwnCopyRow>(
  db: LocalDb,
  kind: CopyKind,
  locationId: string,
  which: string,
  ...params: SqlValue[]
): Row[] =>
  db.all<Row>(
    `SELECT * FROM local_${kind} AS copy
      WHERE ${which} AND (synced_at IS NULL OR refused_rule IS NOT NULL OR NOT EXISTS (
        SELECT 1 FROM catalog_entity WHERE kind = '${kind}' AND location_id = ? AND id = copy.id))
      ORDER BY created_at, id`,
    [...params, locationId],
  );

export const idsOf = (records: readonly { id: string }[]) => records.map(({ id }) => id);

export const AT_LOCATION = 'location_id = ?';
export const WITH_IDS = 'id IN (SELECT value FROM json_each(?))';

export const fieldsOf = (row: OwnCopyRow) => parseJson(row.fields) as object | null | undefined;

export const ONLY_READ = { origin: null, pending: false, syncedAt: null, refusedRule: null } satisfies CopyState;

export const stateOf = (row: OwnCopyRow): CopyState => ({
  origin: row.origin === 'server' ? 'server' : 'device',
  pending: row.synced_at === null,
  syncedAt: row.synced_at,
  refusedRule: row.refused_rule,
});

/** The catalogue's records in their order, own copies in their place, then the copies that the catalogue lacks. */
export function withOwnCopies<Known extends { id: string }, Row extends OwnCopyRow, Seen>(
  known: readonly Known[],
  own: readonly Row[],
  seenKnown: (record: Known) => Seen,
  seenOwn: (row: Row, record?: Known) => Seen,
): Seen[] {
  const copies = new Map(own.map((row) => [row.id, row]));
  const seen = known.map((record) => {
    const copy = copies.get(record.id);
    if (copy === undefined) return seenKnown(record);
    copies.delete(record.id);
    return seenOwn(copy, record);
  });
  for (const copy of copies.values()) seen.push(seenOwn(copy));
  return seen;
}

export interface OwnCopyWrite<Fields> {
  id: string;
  locationId: string;
  origin: CopyOrigin;
  /** What it says anew; the rest stays as the till shows it. */
  fields: Partial<Fields>;
}

/** What was given over what the till shows, whole. */
export function laidOver<Fields extends object>(
  nothing: Fields,
  seen: Fields | undefined,
  given: Partial<Fields>,
): Fields {
  const fields = { ...nothing };
  for (const name of Object.keys(nothing) as (keyof Fields)[]) {
    const value = given[name] === undefined ? seen?.[name] : given[name];
    if (value !== undefined) fields[name] = value;
  }
  return fields;
}

/** What each table holds beside the columns that all three have. */
const OWN_COLUMN = { customer: 'kind', contact: 'customer_id', address: 'customer_id' } as const;

/** Leaves the copy pending. A refusal stays until the cloud accepts something about the record. */
export function writeOwnCopy(
  db: LocalDb,
  kind: CopyKind,
  { id, locationId, origin }: Omit<OwnCopyWrite<object>, 'fields'>,
  ownColumn: string,
  fields: object,
): void {
  const column = OWN_COLUMN[kind];
  const now = new Date().toISOString();
  db.run(
    `INSERT INTO local_${kind} (id, ${column}, location_id, origin, fields, created_at, updated_at)
      VALUES (?, ?, ?, ?, ?, ?, ?)
      ON CONFLICT (id) DO UPDATE SET ${column} = excluded.${column}, fields = excluded.fields,
        updated_at = excluded.updated_at, synced_at = NULL`,
    [id, ownColumn, locationId, origin, JSON.stringify(fields), now, now],
  );
}
