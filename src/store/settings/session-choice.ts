import type { LocalDb } from '../local-db';
import type { LocationId } from '../permissions/ids';
import { SETTING_KEYS } from './setting-keys';
import { clearSetting, readFlag, readSetting, writeFlag, writeSetting } from './settings';

export type DeviceMode = 'till' | 'handheld';

interface SessionChoice {
  locationId: string;
  terminalId: string;
  menuId: string;
  mode?: DeviceMode;
}

export const readSelectedLocationId = (db: LocalDb) => readSetting(db, SETTING_KEYS.locationId) as LocationId | null;
/** On a handheld this is its mother till. */
export const readSelectedTerminalId = (db: LocalDb) => readSetting(db, SETTING_KEYS.terminalId);
export const readSelectedMenuId = (db: LocalDb) => readSetting(db, SETTING_KEYS.menuId);

export function writeSessionChoice(
  db: LocalDb,
  { locationId, terminalId, menuId, mode = 'till' }: SessionChoice,
): void {
  db.transaction(() => {
    writeSetting(db, SETTING_KEYS.locationId, locationId);
    writeSetting(db, SETTING_KEYS.terminalId, terminalId);
    writeSetting(db, SETTING_KEYS.menuId, menuId);
    writeSetting(db, SETTING_KEYS.deviceMode, mode);
  });
}

/** The business, its locations and the wish to be a handheld outlive the choice. */
export function clearSessionChoice(db: LocalDb): void {
  const { locationId, terminalId, menuId, cardTerminalPosId, deviceMode } = SETTING_KEYS;
  db.transaction(() => {
    for (const key of [locationId, terminalId, menuId, cardTerminalPosId, deviceMode]) clearSetting(db, key);
  });
}

export const readSelectedCardTerminalPosId = (db: LocalDb) => readSetting(db, SETTING_KEYS.cardTerminalPosId);
export const writeSelectedCardTerminalPosId = (db: LocalDb, id: string) =>
  writeSetting(db, SETTING_KEYS.cardTerminalPosId, id);
export const clearSelectedCardTerminalPosId = (db: LocalDb) => clearSetting(db, SETTING_KEYS.cardTerminalPosId);

export const readDeviceMode = (db: LocalDb): DeviceMode =>
  readSetting(db, SETTING_KEYS.deviceMode) === 'handheld' ? 'handheld' : 'till';
export const isHandheldDevice = (db: LocalDb) => readDeviceMode(db) === 'handheld';

export const readHandheldChosen = (db: LocalDb) => readFlag(db, SETTING_KEYS.handheldChosen);
export const writeHandheldChosen = (db: LocalDb, chosen: boolean) => writeFlag(db, SETTING_KEYS.handheldChosen, chosen);

export const readTerminalClaimLost = (db: LocalDb) => readFlag(db, SETTING_KEYS.terminalClaimLost);
export const writeTerminalClaimLost = (db: LocalDb, lost: boolean) =>
  writeFlag(db, SETTING_KEYS.terminalClaimLost, lost);

/** Whether this till was taken from another device, and nobody has looked yet at what that one printed. */
export const readTerminalTakenOver = (db: LocalDb) => readFlag(db, SETTING_KEYS.terminalTakenOver);
/** Until when another device, which this till was taken from, may have taken on receipts: null once they have been looked for. */
export const readReceiptsTakenOverAt = (db: LocalDb) => readSetting(db, SETTING_KEYS.receiptsTakenOverAt);
export const writeReceiptsTakenOverAt = (db: LocalDb, at: string) =>
  writeSetting(db, SETTING_KEYS.receiptsTakenOverAt, at);
export const clearReceiptsTakenOver = (db: LocalDb) => clearSetting(db, SETTING_KEYS.receiptsTakenOverAt);

/** When this till was last taken from another device, by the house's clock. It stays; null: never. */
export const readLastTakenOverAt = (db: LocalDb) => readSetting(db, SETTING_KEYS.lastTakenOverAt);

/** Puts them right where they were noted from `since` on, while the till's clock was wrong. */
export function correctTakeOver(db: LocalDb, byMs: number, since: string): void {
  for (const key of [SETTING_KEYS.receiptsTakenOverAt, SETTING_KEYS.lastTakenOverAt]) {
    const at = readSetting(db, key);
    if (at !== null && at >= since) writeSetting(db, key, new Date(Date.parse(at) + byMs).toISOString());
  }
}

/** The till is this device's from now on. `wasFree`: no other can be selling as this till. */
export const noteTakeOver = (db: LocalDb, at: string, wasFree = false): void =>
  db.transaction(() => {
    writeTerminalClaimLost(db, false);
    writeTerminalTakenOver(db, true);
    writeReceiptsTakenOverAt(db, at);
    if (!wasFree) writeSetting(db, SETTING_KEYS.lastTakenOverAt, at);
  });

export const writeTerminalTakenOver = (db: LocalDb, takenOver: boolean) =>
  writeFlag(db, SETTING_KEYS.terminalTakenOver, takenOver);
