import type { TillDevices } from '../../../links/till-devices';
import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import { saveSession } from '../../../store/session/till-session';
import type { TillSession } from '../../../store/session/till-session';
import { refreshKitchenRoutes } from './kitchen-routes';
import { expectObjections } from './objections';

/** The device is this till from now on, whoever decided it. */
export function openSession(db: LocalDb, session: TillSession, devices: TillDevices): void {
  saveSession(db, session);
  expectObjections(session);
  const { handheld, ...ids } = session;
  log.info(handheld ? 'sessione: palmare confermato' : 'sessione: sede, cassa e menu confermati', ids);
  if (!handheld) void refreshKitchenRoutes(db, session, devices);
}
