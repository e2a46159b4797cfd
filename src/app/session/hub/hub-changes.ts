import { TILL_CATALOG_DEPS } from '../../../accounts/access/till-catalog-deps';
import type { TillDevices } from '../../../links/till-devices';
import { log } from '../../../platform/log';
import { syncCatalog } from '../../../store/catalogue/download/sync-catalog';
import { iAmFiscalHub, readLocationHub, readTerminals } from '../../../store/catalogue/readers/tills';
import type { LocalDb } from '../../../store/local-db';
import type { TillSession } from '../../../store/session/till-session';
import { otherHubTerminalId } from '../choice/hub-choice';
import { claimTill } from '../claim/claim-till';
import { noteHubMovedTo } from './hub-moved';

/** Brings the location's hub as the cloud has it now. */
export async function syncCatalogQuietly(db: LocalDb, locationId: string): Promise<boolean> {
  const result = await syncCatalog(TILL_CATALOG_DEPS, db, locationId).catch((error: unknown) => ({ status: error }));
  if (result.status === 'applied') return true;
  log.warn('hub: catalogo non riscaricato', result);
  return false;
}

/** The other till that is the hub now; null when none is. */
export function currentHubName(db: LocalDb, locationId: string, terminalId: string): string | null {
  const hubId = otherHubTerminalId(readLocationHub(db, locationId), terminalId);
  if (hubId === null) return null;
  return readTerminals(db, locationId).find(({ id }) => id === hubId)?.name ?? 'un’altra cassa';
}

/** This till was the hub and came back as an ordinary one. Without the new catalogue it asks again the next time. */
export async function noteHubMovedAway(db: LocalDb, { locationId, terminalId }: TillSession): Promise<string | null> {
  await syncCatalogQuietly(db, locationId);
  if (iAmFiscalHub(db, locationId, terminalId)) return null;
  const name = currentHubName(db, locationId, terminalId);
  if (name === null) return null;
  noteHubMovedTo(db, name);
  log.info('hub: l’hub è passato a un’altra cassa', name);
  await claimTill(db, { locationId, terminalId, takeOver: false });
  return name;
}

/** The cloud has made this till the hub: it takes up the work that waited for one. */
export async function becomeHub(db: LocalDb, { locationId }: TillSession, devices: TillDevices): Promise<void> {
  const isUpToDate = await syncCatalogQuietly(db, locationId);
  devices.iotConnectionManager.reconnectNow('hub-transferred');
  if (!isUpToDate) return;
  const { ok, error } = await devices.runHubCommandLocally({ type: 'fetch_receipts' });
  if (!ok) log.info('hub: documenti in attesa non ripresi dopo il trasferimento', error);
}
