import { readTerminals } from '../catalogue/readers/tills';
import type { LocalDb } from '../local-db';
import { readOperatorName } from '../settings/operator';
import { readSessionMemory } from './session-memory';
import { readSessionMenus } from './session-menus';
import type { SessionMenuOption } from './session-menus';

/** The saved session as the screens around it show it. */
export interface TillIdentity {
  locationId: string | null;
  /** Null also when the saved menu is no longer published. */
  menu: SessionMenuOption | null;
  handheld: boolean;
  operatorName: string | null;
  /** On a handheld the name of its mother till. */
  terminalName: string;
  locationName: string;
  businessName: string;
}

type Named = { id: string; name: string };

const nameOf = (known: readonly Named[], id: string | null) => known.find((one) => one.id === id)?.name;

export function readTillIdentity(db: LocalDb): TillIdentity {
  const memory = readSessionMemory(db);
  const locationId = memory.savedLocationId;
  const terminals = locationId === null ? [] : readTerminals(db, locationId);
  const menus = locationId === null ? [] : readSessionMenus(db, locationId);
  return {
    locationId,
    menu: menus.find(({ id }) => id === memory.savedMenuId) ?? null,
    handheld: memory.savedMode === 'handheld',
    operatorName: readOperatorName(db),
    terminalName: nameOf(terminals, memory.savedTerminalId) ?? 'Cassa',
    locationName: nameOf(memory.locations, locationId) ?? 'Sede',
    businessName: nameOf(memory.businesses, memory.businessId) ?? '',
  };
}
