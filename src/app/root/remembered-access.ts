import type { BusinessAccess } from '../../accounts/access/business-access';
import { canUseTill } from '../../accounts/access/till-access';
import { canUseWork } from '../../accounts/access/work-menu';
import { activeAccount } from '../../accounts/session/linked-accounts/till-accounts';
import type { PermissionKey } from '../../domain/permission-keys';
import type { LocalDb } from '../../store/local-db';
import { readAccountPermissions } from '../../store/permissions/account-permissions';
import { readKnownPermissionKeys } from '../../store/permissions/till-gate';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import { readBusinessId, readKnownBusinesses } from '../../store/settings/session-identity';
import { rememberedPlaces } from '../no-till/remembered-places';

const accessWith = (db: LocalDb, permissions: readonly PermissionKey[]): BusinessAccess => ({
  businessId: readBusinessId(db),
  businessCount: readKnownBusinesses(db).length,
  access: { permissions, knownKeys: readKnownPermissionKeys(db) },
});

/** What the device knows, without the cloud, of the rights of whoever is at work; null when it never learnt them. */
export function rememberedAccess(db: LocalDb): BusinessAccess | null {
  const locationId = readSelectedLocationId(db);
  const account = activeAccount();
  const permissions = locationId && account && readAccountPermissions(db, locationId, account.userId);
  return permissions ? accessWith(db, permissions) : null;
}

/** The same for somebody in the field, whose works are on the device. The pages of all others need the network anyway. */
export function rememberedNoTillAccess(db: LocalDb): BusinessAccess | null {
  const permissions = new Set(rememberedPlaces(db).flatMap((place) => place.permissions));
  const known = accessWith(db, [...permissions]);
  return canUseWork(known.access) && !canUseTill(known.access) ? known : null;
}
