import type { PermissionKey } from '../../domain/permission-keys';
import type { LocalDb } from '../../store/local-db';
import { readAccountPermissions } from '../../store/permissions/account-permissions';
import { hasPermission, readPermissions } from '../../store/permissions/active-permissions';
import { asLocationId, type UserId } from '../../store/permissions/ids';
import { tillGateKeyIn } from '../../store/permissions/till-gate';
import { activeAccount } from '../session/linked-accounts/till-accounts';

/** Whether any account linked to this till may do something at the location, as far as the device knows. */
export function accountCan(db: LocalDb, userId: UserId, locationId: string, permission: PermissionKey): boolean {
  const key = tillGateKeyIn(db, permission);
  const own = readAccountPermissions(db, asLocationId(locationId), userId);
  if (own) return own.includes(key);
  return userId === activeAccount()?.userId && hasPermission(db, locationId, key);
}

/** Whether the device knows yet what the account may do at the location; nothing at all is an answer too. */
export const permissionsArrived = (db: LocalDb, userId: UserId | null, locationId: string): boolean =>
  (userId !== null && readAccountPermissions(db, asLocationId(locationId), userId) !== null) ||
  readPermissions(db, locationId).length > 0;
