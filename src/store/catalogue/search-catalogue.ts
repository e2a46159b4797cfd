import type { LocalDb } from '../local-db';
import { recordsOf } from './catalogue-store';
import type { CatalogKind, CatalogRecords } from './records';

/** Most searches need no second page. */
const PAGE_ROWS = 250;

interface Search<Found> {
  /** LIKE patterns that the JSON of every match fits. */
  patterns: readonly string[];
  matches: (record: Found) => boolean;
  limit?: number;
}

/**
 * The first records, by id, that match. A till may know twenty thousand customers: SQLite passes over nearly all of them
 * long before they are read here, and nothing of them is kept.
 */
export function searchCatalogue<Kind extends CatalogKind>(
  db: LocalDb,
  kind: Kind,
  locationId: string,
  { patterns, matches, limit = Infinity }: Search<CatalogRecords[Kind]>,
): CatalogRecords[Kind][] {
  const sql = `SELECT id, payload FROM catalog_entity WHERE kind = ? AND location_id = ? AND id > ?
    ${patterns.map(() => 'AND payload LIKE ?').join(' ')} ORDER BY id LIMIT ${PAGE_ROWS}`;
  const found: CatalogRecords[Kind][] = [];
  for (let lastId = ''; ;) {
    const rows = db.all<{ id: string; payload: string }>(sql, [kind, locationId, lastId, ...patterns]);
    found.push(...recordsOf(rows, kind, locationId).filter(matches));
    if (rows.length < PAGE_ROWS || found.length >= limit) return found.slice(0, limit);
    lastId = rows.at(-1)!.id;
  }
}

/**
 * Patterns for a text in lower case. SQLite folds only plain letters: its LIKE would hide CAFFÈ from whoever types caffè,
 * and İ and the sign of the kelvin from whoever types i or k.
 */
export const wordPatterns = (text: string): string[] =>
  (text.match(/[a-z\d]+/g) ?? []).map((word) => `%${word.replace(/[ik]/g, '_')}%`);

/** Fits every text that holds these characters in this order, whatever stands between them. */
export const spreadPattern = (characters: string): string => `%${[...characters].join('%')}%`;
