import { PosKnownPermissionKeysDocument } from '../../api/operations/tills/identity';
import type { PermissionKey } from '../../domain/permission-keys';
import { log } from '../../platform/log';
import { messageOf } from '../catalogue/sync-result';
import type { LocalDb } from '../local-db';
import { writeActivePermissions } from '../permissions/active-permissions';
import type { LocationId, UserId } from '../permissions/ids';
import { writeKnownPermissionKeys } from '../permissions/till-gate';
import { houseInstant } from '../server-clock';
import { clearSessionChoice } from '../settings/session-choice';
import { readBusinessId } from '../settings/session-identity';
import {
  askTillAccount,
  outOfLocationScope,
  permissionsInForce,
  writeAccountPermissions,
  type AccountExecutor,
} from './linked-accounts';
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
    writeActivePermissions(db, locationId, inForce, houseInstant());
  };
  const answer = await Promise.all([
    askTillAccount(executor, businessId, locationId),
    executor.execute(PosKnownPermissionKeysDocument).catch(() => null),
  ]).catch((error: unknown) => {
    log.warn('accesso: permessi della sede non letti', messageOf(error));
    return outOfLocationScope(error) ? 'refused' : 'offline';
  });
  if (answer === 'offline') {
    if (!keepOnOffline) apply([]);
    return answer;
  }
  const [account, known] = answer === 'refused' ? [] : answer;
  const keys = account?.myPermissions ?? [];
  db.transaction(() => {
    if (known) writeKnownPermissionKeys(db, known.knownPermissionKeys);
    writeAccountPermissions(db, userId, locationId, keys);
    apply(keys);
  });
  return answer === 'refused' ? answer : 'ok';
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
