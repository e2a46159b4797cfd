import { workPermissionsFor } from '../../../accounts/access/work-menu';
import type { LocalDb } from '../../../store/local-db';
import { readPermissions } from '../../../store/permissions/active-permissions';
import { SETTING_KEYS, settingKeyFor } from '../../../store/settings/setting-keys';
import { readSetting, writeSetting } from '../../../store/settings/settings';
import { tillInstant } from '../../../store/till-time';
import { fieldPullScope } from './field-scope';

const keyOf = (locationId: string, userId: string | null) =>
  settingKeyFor(SETTING_KEYS.fieldWorksRead, locationId, userId ?? '');

export function noteWorksHere(db: LocalDb, locationId: string, userId: string | null): void {
  const key = keyOf(locationId, userId);
  if (readSetting(db, key) === null) writeSetting(db, key, tillInstant(db));
}

/** Whether somebody's works have ever reached this device, if they may have any: before, an empty day says nothing. */
export const areWorksHere = (db: LocalDb, locationId: string, userId: string | null): boolean =>
  readSetting(db, keyOf(locationId, userId)) !== null ||
  !fieldPullScope(workPermissionsFor(readPermissions(db, locationId))).enabled;
