import type { LocalDb } from '../local-db';
import {
  readSelectedLocationId,
  readSelectedTerminalId,
  writeSessionChoice,
  writeTerminalClaimLost,
} from '../settings/session-choice';
import { SETTING_KEYS } from '../settings/setting-keys';
import { clearSetting } from '../settings/settings';

/** What this device is for until somebody chooses anew. */
export interface TillSession {
  locationId: string;
  /** On a handheld this is its mother till. */
  terminalId: string;
  /** The menu that the till sells from. */
  menuId: string;
  /** Absent on a till. */
  handheld?: true;
}

/** The one way in which a choice is saved. */
export function saveSession(db: LocalDb, { locationId, terminalId, menuId, handheld }: TillSession): void {
  db.transaction(() => {
    if (!isSavedTill(db, { locationId, terminalId })) forgetTillFacts(db);
    writeSessionChoice(db, { locationId, terminalId, menuId, mode: handheld ? 'handheld' : 'till' });
  });
}

export const isSavedTill = (db: LocalDb, till: Pick<TillSession, 'locationId' | 'terminalId'>): boolean =>
  readSelectedLocationId(db) === till.locationId && readSelectedTerminalId(db) === till.terminalId;

/** A new till must not print by the routes of the one before, nor call its mother till, nor inherit its loss. */
function forgetTillFacts(db: LocalDb): void {
  clearSetting(db, SETTING_KEYS.routingSyncedAt);
  clearSetting(db, SETTING_KEYS.motherLanAddress);
  writeTerminalClaimLost(db, false);
}

/** Whether the device knows a till to work as, or to work for. */
export const deviceWasTill = (db: LocalDb): boolean =>
  readSelectedLocationId(db) !== null && readSelectedTerminalId(db) !== null;
