import { readCatalogAs, replaceCatalog } from '../catalogue/catalogue-store';
import type { LocalDb } from '../local-db';

/** What the account now using the till may do at the location. */
const activePermissions = (db: LocalDb, locationId: string): ReadonlySet<string> =>
  readCatalogAs(db, 'permission', locationId, 'keys', (permissions) => new Set(permissions.map(({ key }) => key)));

export const writeActivePermissions = (
  db: LocalDb,
  locationId: string,
  keys: readonly string[],
  syncedAt: string,
): void =>
  replaceCatalog(
    db,
    'permission',
    locationId,
    Array.from(new Set(keys), (key) => ({ id: key, payload: { key } })),
    syncedAt,
  );

export const readPermissions = (db: LocalDb, locationId: string): string[] => [...activePermissions(db, locationId)];

export const hasPermission = (db: LocalDb, locationId: string, key: string) =>
  activePermissions(db, locationId).has(key);
