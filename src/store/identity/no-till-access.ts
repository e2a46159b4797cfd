import { PosKnownPermissionKeysDocument } from '../../api/operations/tills/identity';
import type { PermissionKey } from '../../domain/permission-keys';
import { log } from '../../platform/log';
import { bumpCatalogVersion } from '../catalogue/catalogue-version';
import { messageOf } from '../catalogue/sync-result';
import { DiskError } from '../db/disk-error';
import type { LocalDb } from '../local-db';
import { writeActivePermissions } from '../permissions/active-permissions';
import type { LocationId, UserId } from '../permissions/ids';
import { writeKnownPermissionKeys } from '../permissions/till-gate';
import { clearSessionChoice } from '../settings/session-choice';
import { readBusinessId } from '../settings/session-identity';
import { askTillAccount, outOfLocationScope, permissionsInForce, writeAccountPermissions } from './linked-accounts';
import type { AccountExecutor } from './linked-accounts';
import { refreshSessionIdentity } from './session-identity-refresh';

export type NoTillAccess = 'ok' | 'refused' | 'offline';

/**
 * Reads what the account may do at a location where it works without a till. Without the network the permissions go,
 * unless `keepOnOffline` says that they were read here before.
 */
export async function syncNoTillAccess(
  executor: AccountExecutor,
  db: LocalDb,
  businessId: string,
  locationId: LocationId,
  userId: UserId,
  { keepOnOffline = false } = {},
): Promise<NoTillAccess> {
  const apply = (keys: readonly PermissionKey[]) => {
    const inForce = permissionsInForce(db, locationId, executor.linkedAccounts, userId, keys);
    writeActivePermissions(db, locationId, inForce, new Date().toISOString());
    bumpCatalogVersion();
  };
  try {
    const [account, known] = await Promise.all([
      askTillAccount(executor, businessId, locationId),
      executor.execute(PosKnownPermissionKeysDocument).catch(() => null),
    ]);
    if (known) writeKnownPermissionKeys(db, known.knownPermissionKeys);
    writeAccountPermissions(db, userId, locationId, account.myPermissions);
    apply(account.myPermissions);
    return 'ok';
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.warn('accesso: permessi della sede non letti', messageOf(error));
    const refused = outOfLocationScope(error);
    if (refused) writeAccountPermissions(db, userId, locationId, []);
    if (refused || !keepOnOffline) apply([]);
    return refused ? 'refused' : 'offline';
  }
}

/** Enters a location without a till, perhaps of another business than the one the device worked for. */
export async function prepareNoTill(
  executor: AccountExecutor,
  db: LocalDb,
  businessId: string,
  locationId: LocationId,
  userId: UserId,
): Promise<NoTillAccess> {
  const stored = readBusinessId(db);
  if (stored !== null && stored !== businessId) clearSessionChoice(db);
  await refreshSessionIdentity(executor, db, businessId);
  return syncNoTillAccess(executor, db, businessId, locationId, userId);
}
