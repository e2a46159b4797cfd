import {
  CHECKLISTS_PERMISSION,
  menuAppsOf,
  visibleMenuVoices,
  type MenuConditions,
  type MenuVoice,
  type VisibleSection,
} from '../../accounts/access/side-menu-voices';
import { WORK_KEYS, type WorkMenu } from '../../accounts/access/work-menu';
import type { PermissionKey } from '../../domain/permission-keys';
import type { LocalDb } from '../../store/local-db';
import { tillCan } from '../../store/permissions/till-gate';

interface MenuReader extends Pick<MenuConditions, 'handheld' | 'callerId' | 'tillSession'> {
  db: LocalDb;
  locationId: string | null;
  work: WorkMenu;
}

/** What whoever is at work finds in the menu, on this device and at this location. */
export function menuSections(voices: readonly MenuVoice[], reader: MenuReader): VisibleSection[] {
  const { db, locationId, work } = reader;
  const can = (key: PermissionKey): boolean => {
    if (WORK_KEYS.includes(key)) return work.open;
    if (key === CHECKLISTS_PERMISSION) return work.checklists;
    return locationId !== null && tillCan(db, locationId, key);
  };
  return visibleMenuVoices(voices, {
    apps: menuAppsOf({ ...reader, works: work.open, checklists: work.checklists }),
    can,
  });
}
