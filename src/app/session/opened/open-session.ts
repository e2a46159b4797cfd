import type { TillDevices } from '../../../links/till-devices';
import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import { houseInstant } from '../../../store/server-clock';
import { isSavedTill, saveSession, type TillSession } from '../../../store/session/till-session';
import { isHandheldDevice, noteTakeOver, writeTerminalClaimLost } from '../../../store/settings/session-choice';
import { tellAllBeforeChange } from '../../../sync/send/handheld/in-her-place';
import { refreshKitchenRoutes } from './kitchen-routes';
import { expectObjections } from './objections';

/** The device is this till from now on, whoever decided it. */
export function openSession(db: LocalDb, session: TillSession, devices: TillDevices, wasFree = false): void {
  const isSame = isSavedTill(db, session) && isHandheldDevice(db) === (session.handheld === true);
  if (!isSame) {
    tellAllBeforeChange(db);
    // A handheld holds no till that it could lose.
    if (session.handheld) writeTerminalClaimLost(db, false);
    // Another device may have been this till until now, also where the cloud couldn't be asked.
    else noteTakeOver(db, houseInstant(), wasFree);
  }
  saveSession(db, session);
  expectObjections(session);
  const { handheld, ...ids } = session;
  log.info(handheld ? 'sessione: palmare confermato' : 'sessione: sede, cassa e menu confermati', ids);
  if (!handheld) void refreshKitchenRoutes(db, session, devices);
}
