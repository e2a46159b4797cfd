import { parseJsonList } from '../../domain/json';
import type { PermissionKey } from '../../domain/permission-keys';
import type { LocalDb } from '../local-db';
import type { LocationId, UserId } from './ids';

/** The permissions of any account linked to the till; null when they were never read for that location. */
export function readAccountPermissions(db: LocalDb, locationId: LocationId, userId: UserId): PermissionKey[] | null {
  const row = db.all<{ keys_json: string }>(
    'SELECT keys_json FROM till_account_permission WHERE user_id = ? AND location_id = ?',
    [userId, locationId],
  )[0];
  return row ? parseJsonList(row.keys_json).filter((key): key is PermissionKey => typeof key === 'string') : null;
}

/** An account keeps its access until the server has said that it has none: a till offline must open. */
export const hasLocationAccess = (db: LocalDb, locationId: LocationId, userId: UserId) =>
  readAccountPermissions(db, locationId, userId)?.length !== 0;

export const hasPermissionFor = (db: LocalDb, locationId: LocationId, userId: UserId, key: PermissionKey) =>
  readAccountPermissions(db, locationId, userId)?.includes(key) ?? false;
