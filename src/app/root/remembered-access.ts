import type { BusinessAccess } from '../../accounts/access/business-access';
import { activeAccount } from '../../accounts/session/linked-accounts/till-accounts';
import type { LocalDb } from '../../store/local-db';
import { readAccountPermissions } from '../../store/permissions/account-permissions';
import { readKnownPermissionKeys } from '../../store/permissions/till-gate';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import { readBusinessId, readKnownBusinesses } from '../../store/settings/session-identity';

/** What the device knows, without the cloud, of the rights of whoever is at work; null when it never learnt them. */
export function rememberedAccess(db: LocalDb): BusinessAccess | null {
  const locationId = readSelectedLocationId(db);
  const account = activeAccount();
  const permissions = locationId && account && readAccountPermissions(db, locationId, account.userId);
  if (!permissions) return null;
  return {
    businessId: readBusinessId(db),
    businessCount: readKnownBusinesses(db).length,
    access: { permissions, knownKeys: readKnownPermissionKeys(db) },
  };
}
