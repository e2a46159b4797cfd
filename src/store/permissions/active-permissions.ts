import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';

/** What the account now using the till may do at the location; the catalogue keeps one row a permission. */
const activePermissions = (db: LocalDb, locationId: string): ReadonlySet<string> =>
  cachedRead(db, `permissions:${locationId}`, () => {
    const rows = db.all<{ id: string }>(
      `SELECT id FROM catalog_entity WHERE kind = 'permission' AND location_id = ? ORDER BY id`,
      [locationId],
    );
    return new Set(rows.map(({ id }) => id));
  });

export const readPermissions = (db: LocalDb, locationId: string): string[] => [...activePermissions(db, locationId)];

export const hasPermission = (db: LocalDb, locationId: string, key: string) =>
  activePermissions(db, locationId).has(key);
