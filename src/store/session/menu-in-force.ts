import type { LocalDb } from '../local-db';
import { readSelectedLocationId, readSelectedMenuId } from '../settings/session-choice';
import { readSessionMenus, type SessionMenuOption } from './session-menus';

/** The menu that the till sells from. Null before one was chosen, and once it is no longer published. */
export function readMenuInForce(db: LocalDb): SessionMenuOption | null {
  const locationId = readSelectedLocationId(db);
  const menuId = readSelectedMenuId(db);
  return (locationId !== null && readSessionMenus(db, locationId).find(({ id }) => id === menuId)) || null;
}
