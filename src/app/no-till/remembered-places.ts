import { activeAccount } from '../../accounts/session/linked-accounts/till-accounts';
import type { LocalDb } from '../../store/local-db';
import { readAccountPermissions } from '../../store/permissions/account-permissions';
import { asLocationId } from '../../store/permissions/ids';
import { readKnownLocations } from '../../store/settings/session-identity';

/** Where whoever is at work may do something, by what the cloud last said, and what that is. */
export function rememberedPlaces(db: LocalDb) {
  const userId = activeAccount()?.userId;
  if (!userId) return [];
  return readKnownLocations(db)
    .map(({ id, name }) => ({ id, name, permissions: readAccountPermissions(db, asLocationId(id), userId) ?? [] }))
    .filter(({ permissions }) => permissions.length > 0);
}
