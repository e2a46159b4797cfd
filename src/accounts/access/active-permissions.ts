import { syncLinkedAccounts, writeAccountPermissions } from '../../store/identity/linked-accounts';
import type { LocalDb } from '../../store/local-db';
import { readAccountPermissions } from '../../store/permissions/account-permissions';
import { readPermissions, writeActivePermissions } from '../../store/permissions/active-permissions';
import type { LocationId, UserId } from '../../store/permissions/ids';
import { houseInstant } from '../../store/server-clock';
import { readBusinessId } from '../../store/settings/session-identity';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { readSetting, writeSetting } from '../../store/settings/settings';
import { tillLinkedAccounts } from './till-catalog-deps';

/**
 * Hands the location's permissions to whoever is at work now, without the network. Somebody who was never seen there may
 * do nothing until the cloud has answered.
 */
export function applyActivePermissions(
  db: LocalDb,
  userId: UserId,
  locationId: LocationId,
  previousUserId: UserId | null,
): void {
  if (previousUserId && readAccountPermissions(db, locationId, previousUserId) === null) {
    const theirs = readPermissions(db, locationId);
    // An empty list would mean that they have no business here, and lock them out.
    if (theirs.length > 0) writeAccountPermissions(db, previousUserId, locationId, theirs);
  }
  const keys = readAccountPermissions(db, locationId, userId) ?? [];
  writeActivePermissions(db, locationId, keys, houseInstant());
}

/**
 * Somebody takes over the till: the permissions of every location that the device knows are theirs, or all stay as they
 * were. An earlier till didn't note whose they are: `previousUserId` tells.
 */
export function handOverPermissions(db: LocalDb, userId: UserId, previousUserId: UserId | null): void {
  db.transaction(() => {
    const notedId = readSetting(db, SETTING_KEYS.permissionsOf) as UserId | null;
    const ownerId = notedId ?? previousUserId;
    const known = db.all<{ location_id: LocationId }>(
      `SELECT location_id FROM catalog_entity WHERE kind = 'permission'
        UNION SELECT location_id FROM till_account_permission WHERE user_id = ?`,
      [userId],
    );
    for (const { location_id } of known) applyActivePermissions(db, userId, location_id, ownerId);
    if (notedId !== userId) writeSetting(db, SETTING_KEYS.permissionsOf, userId);
  });
}

/** Asks the cloud what the account at work may do at the location; true when that has changed. */
export async function refreshActivePermissions(db: LocalDb, locationId: LocationId): Promise<boolean> {
  const businessId = readBusinessId(db);
  const userId = tillLinkedAccounts.activeUserId();
  if (businessId === null || userId === null) return false;

  const stored = () => JSON.stringify(readAccountPermissions(db, locationId, userId));
  const before = stored();
  const onlyTheirs = () => tillLinkedAccounts.all().filter((account) => account.userId === userId);
  await syncLinkedAccounts(db, locationId, businessId, { ...tillLinkedAccounts, all: onlyTheirs });
  // Whoever took over meanwhile has had their own rights applied.
  if (tillLinkedAccounts.activeUserId() !== userId || stored() === before) return false;
  applyActivePermissions(db, userId, locationId, null);
  return true;
}
