import type { LocalDb } from '../local-db';
import type { LocationId, UserId } from '../permissions/ids';
import { SETTING_KEYS, settingKeyFor } from './setting-keys';
import { clearSetting, readSetting, writeSetting } from './settings';

export const readOperatorName = (db: LocalDb) => readSetting(db, SETTING_KEYS.operatorName);

export function writeOperatorName(db: LocalDb, name: string | null): void {
  if (name === null) clearSetting(db, SETTING_KEYS.operatorName);
  else writeSetting(db, SETTING_KEYS.operatorName, name);
}

const idKey = (userId: UserId) => settingKeyFor(SETTING_KEYS.operatorUserId, userId);

/** Under which id the cloud knows the person of an account: what a handheld hands to its mother till is signed with it. */
export const readPersonId = (db: LocalDb, userId: UserId) => readSetting(db, idKey(userId));

export function writePersonId(db: LocalDb, userId: UserId, personId: string): void {
  if (readPersonId(db, userId) !== personId) writeSetting(db, idKey(userId), personId);
}

const staffMemberKey = (userId: UserId, locationId: LocationId) =>
  settingKeyFor(SETTING_KEYS.myStaffMemberId, userId, locationId);

export function saveMyStaffMemberId(
  db: LocalDb,
  userId: UserId,
  locationId: LocationId,
  staffMemberId: string | null,
): void {
  writeSetting(db, staffMemberKey(userId, locationId), staffMemberId ?? '');
}

/** Undefined until the server was asked; null when the user is not on the location's staff. */
export function readMyStaffMemberId(db: LocalDb, userId: UserId, locationId: LocationId): string | null | undefined {
  const stored = readSetting(db, staffMemberKey(userId, locationId));
  if (stored === null) return undefined;
  return stored === '' ? null : stored;
}
