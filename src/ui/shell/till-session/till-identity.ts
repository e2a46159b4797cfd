import { readTerminals } from '../../../store/catalogue/readers/tills';
import type { LocalDb } from '../../../store/local-db';
import { readOperatorName } from '../../../store/settings/operator';
import {
  isHandheldDevice,
  readSelectedLocationId,
  readSelectedMenuId,
  readSelectedTerminalId,
} from '../../../store/settings/session-choice';
import { readBusinessId, readKnownBusinesses, readKnownLocations } from '../../../store/settings/session-identity';
import { readSessionMenus, type SessionMenuOption } from './session-menus';

/** The till session as the screens around it show it. */
export interface TillIdentity {
  locationId: string | null;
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
  const locationId = readSelectedLocationId(db);
  const terminals = locationId === null ? [] : readTerminals(db, locationId);
  const menus = locationId === null ? [] : readSessionMenus(db, locationId);
  const menuId = readSelectedMenuId(db);
  return {
    locationId,
    menu: menus.find(({ id }) => id === menuId) ?? null,
    handheld: isHandheldDevice(db),
    operatorName: readOperatorName(db),
    terminalName: nameOf(terminals, readSelectedTerminalId(db)) ?? 'Cassa',
    locationName: nameOf(readKnownLocations(db), locationId) ?? 'Sede',
    businessName: nameOf(readKnownBusinesses(db), readBusinessId(db)) ?? '',
  };
}
