import { TILL_CATALOG_DEPS } from '../../../accounts/access/till-catalog-deps';
import type { TillDevices } from '../../../links/till-devices';
import { log } from '../../../platform/log';
import { pause } from '../../../platform/pause';
import { syncTerminalRouting } from '../../../store/catalogue/syncs/sync-terminal-routing';
import type { LocalDb } from '../../../store/local-db';
import { isSavedTill, type TillSession } from '../../../store/session/till-session';
import { isHandheldDevice } from '../../../store/settings/session-choice';

const RETRY_MS = 30_000;

let latest: TillSession | null = null;

/**
 * Learns which printer takes which kitchen's tickets, then drives the print jobs that waited for it. A till that never
 * learnt it prints no ticket, and nobody is told: so it asks until it knows, for as long as it is this till.
 */
export async function refreshKitchenRoutes(db: LocalDb, session: TillSession, devices: TillDevices): Promise<void> {
  latest = session;
  const stands = () => latest === session && isSavedTill(db, session) && !isHandheldDevice(db);
  for (;;) {
    try {
      if (!stands()) return;
      const result = await syncTerminalRouting(TILL_CATALOG_DEPS, db, session.locationId, session.terminalId);
      if (result.status !== 'failed') return await resumeWaitingJobs(devices);
      log.warn('sessione: instradamento comande non aggiornato', result.message);
    } catch (error) {
      log.error('sessione: instradamento comande non aggiornato', error);
    }
    await pause(RETRY_MS);
  }
}

async function resumeWaitingJobs(devices: TillDevices): Promise<void> {
  const { ok, error } = await devices.runHubCommandLocally({ type: 'fetch_receipts' });
  if (!ok) log.warn('sessione: job in attesa non ripresi dopo le rotte', error);
}
