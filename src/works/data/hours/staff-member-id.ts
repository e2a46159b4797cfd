import type { LocalDb } from '../../../store/local-db';
import { asLocationId, asUserId } from '../../../store/permissions/ids';
import { readMyStaffMemberId } from '../../../store/settings/operator';

export interface PersonAtWork {
  locationId: string;
  userId: string | null;
}

/** Who a user is among the location's staff: null for nobody, undefined as long as this device hasn't asked. */
export const staffMemberIdOf = (db: LocalDb, locationId: string, userId: string | null): string | null | undefined =>
  userId === null ? undefined : readMyStaffMemberId(db, asUserId(userId), asLocationId(locationId));
