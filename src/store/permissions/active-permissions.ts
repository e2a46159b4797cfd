import type { PermissionKey } from '../../domain/permission-keys';
import { readCatalogAs, replaceCatalog } from '../catalogue/catalogue-store';
import type { LocalDb } from '../local-db';

/** What the account now using the till may do at the location. */
const activePermissions = (db: LocalDb, locationId: string): ReadonlySet<PermissionKey> =>
  readCatalogAs(db, 'permission', locationId, 'keys', (permissions) => new Set(permissions.map(({ key }) => key)));

export const writeActivePermissions = (
  db: LocalDb,
  locationId: string,
  keys: readonly PermissionKey[],
  syncedAt: string,
): void =>
  replaceCatalog(
    db,
    'permission',
    locationId,
    Array.from(new Set(keys), (key) => ({ id: key, payload: { key } })),
    syncedAt,
  );

export const readPermissions = (db: LocalDb, locationId: string): PermissionKey[] => [
  ...activePermissions(db, locationId),
];

export const hasPermission = (db: LocalDb, locationId: string, key: PermissionKey) =>
  activePermissions(db, locationId).has(key);
