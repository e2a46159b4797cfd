import { TILL_CATALOG_DEPS } from '../../../accounts/access/till-catalog-deps';
import type { TillDevices } from '../../../links/till-devices';
import { log } from '../../../platform/log';
import { syncCatalog } from '../../../store/catalogue/download/sync-catalog';
import type { SyncResult } from '../../../store/catalogue/sync-result';
import type { LocalDb } from '../../../store/local-db';
import { withinBudget } from './within-budget';

const running = new Map<string, Promise<SyncResult>>();

const LATE: SyncResult = { status: 'failed', message: 'il server non ha risposto in tempo' };

/** Downloads the location's catalogue. The till doesn't wait for a slow one, which is applied when it comes. */
export async function syncCatalogWithinBudget(
  db: LocalDb,
  locationId: string,
  devices: TillDevices,
  budget?: Promise<void>,
): Promise<SyncResult> {
  const sync = syncCatalog(TILL_CATALOG_DEPS, db, locationId);
  running.set(locationId, sync);
  const settled = () => {
    if (running.get(locationId) === sync) running.delete(locationId);
  };
  sync.then(settled, settled);
  const result = await withinBudget(sync, LATE, budget);
  if (result === LATE) void resumeAfterLateCatalogue(sync, devices);
  return result;
}

/** The download under way, or a new one. */
export const joinCatalogSync = (db: LocalDb, locationId: string, devices: TillDevices): Promise<SyncResult> => {
  const sync = running.get(locationId);
  return sync ? withinBudget(sync, LATE) : syncCatalogWithinBudget(db, locationId, devices);
};

/** Print jobs may have waited for the printers and duties that only the catalogue knows. */
async function resumeAfterLateCatalogue(sync: Promise<SyncResult>, devices: TillDevices): Promise<void> {
  const message = 'sessione: catalogo arrivato in ritardo, job in attesa non ripresi';
  try {
    if ((await sync).status !== 'applied') return;
    const { ok, error } = await devices.runHubCommandLocally({ type: 'fetch_receipts' });
    if (!ok) log.info(message, error);
  } catch (error) {
    log.warn(message, error);
  }
}
