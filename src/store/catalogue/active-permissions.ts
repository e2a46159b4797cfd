import type { LocalDb } from '../local-db';
import { replaceCatalog } from './catalogue-store';

/** What the account now using the till may do at the location: the copy that every permission question reads. */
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
