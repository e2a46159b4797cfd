import { clearCaches, deleteFolder } from '../../platform/documents';
import { log } from '../../platform/log';
import { cancelScheduled, dismissShown, listScheduled } from '../../platform/notifications/notifications';
import { messageOf } from '../../store/catalogue/sync-result';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { ensureUnregisteredCardMarker } from '../../store/settings/unregistered-card-marker';
import { wipeLocalData } from './wipe-local-data';

const FIELD_MEDIA_FOLDER = 'field-media';

export interface DeviceToForget {
  db: LocalDb;
  engine: { start(): void; stop(): void };
  /** Whether the engine has to go on when nothing is forgotten after all. */
  engineRunning: boolean;
  cardBusy(): boolean;
  forgetAccounts(): void;
  resetToken(): Promise<void>;
}

/** Leaves nothing of the business on the device; fails, and forgets nothing, when the data can't be wiped. */
export async function forgetDevice(device: DeviceToForget): Promise<'cardBusy' | 'done'> {
  const { db, engine } = device;
  if (device.cardBusy()) return 'cardBusy';
  engine.stop();
  try {
    wipeLocalData(db);
  } catch (error) {
    if (device.engineRunning) engine.start();
    throw error;
  }
  device.forgetAccounts();
  await attempt('foto degli interventi non cancellate', () => deleteFolder(FIELD_MEDIA_FOLDER));
  await attempt('copie di passaggio non cancellate', clearCaches);
  await attempt('promemoria degli interventi non tolti', cancelReminders);
  await attempt('token del dispositivo non rinnovato', device.resetToken);
  return 'done';
}

async function cancelReminders(): Promise<void> {
  for (const { id } of await listScheduled()) await cancelScheduled(id);
  // They name customers and their streets.
  await dismissShown();
}

/** Wipes what was still being written when the device was forgotten, then starts the app anew. */
export async function restartAfterForget(
  db: LocalDb,
  reload: () => Promise<void>,
  onUnavailable: (reason: unknown) => void,
): Promise<void> {
  await attempt('seconda cancellazione non riuscita', () => onceDiskIsWell(() => wipeLocalData(db)));
  try {
    await reload();
  } catch (reason) {
    // The till goes on with the database as it stands, and some settings must never be absent.
    await attempt('dati di partenza non scritti', () => onceDiskIsWell(() => ensureUnregisteredCardMarker(db)));
    onUnavailable(reason);
  }
}

/** Whoever is on the way out isn't held up by this. */
async function attempt(failure: string, step: () => unknown): Promise<void> {
  try {
    await step();
  } catch (error) {
    log.warn(`uscita: ${failure}`, messageOf(error));
  }
}
