import { isCloudUp, onCloudNews, onCloudReturn, onRightRefused } from '../../api/cloud-line';
import { log } from '../../platform/log';
import { msSince, thisMoment, type Moment } from '../../platform/steady-clock';
import { isCatalogueInPart } from '../../store/catalogue/download/sync-catalog';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { refreshSessionIdentity } from '../../store/identity/session-identity-refresh';
import type { LocalDb } from '../../store/local-db';
import { resumeParked } from '../outbox/queue/command-moves';
import { isWaitingForRight } from '../outbox/queue/outbox-queries';
import { syncEverything, type ManualSyncServices, type RefreshedEngine } from '../pull/manual-sync';
import { followRights } from './follow-rights';

/** How soon to read again what the cloud gave only in part; each time later, for it may never give the rest. */
export const REST_AFTER_MS = 15_000;
/** A line that comes and goes all evening doesn't bring 20,000 customers each time. */
export const LISTS_EVERY_MS = 600_000;
/** A device that the cloud tells nothing by itself looks this often, and so does one where something waits for a right. */
export const LOOK_EVERY_MS = 600_000;
const RIGHTS_EVERY_MS = 30_000;

export interface CatchUpServices extends ManualSyncServices {
  /** Asks what whoever is at work may do here, and answers whether that has changed. */
  renewRights(): Promise<boolean>;
  /** Whether the cloud tells this device of changes by itself. */
  hearsNews: boolean;
}

/**
 * Reads everything that the device keeps a copy of whenever the cloud is there again: nobody says twice what has changed
 * meanwhile. A handheld does so too when its mother till has news. Answers how to end it.
 */
export function keepUpWithCloud(
  db: LocalDb,
  engine: RefreshedEngine,
  locationId: string,
  { renewRights, hearsNews, ...services }: CatchUpServices,
): () => void {
  let isOver = false;
  let isReading = false;
  let isAskedAgain = false;
  let listsRead: Moment | null = null;
  let rightsRead: Moment | null = null;
  let rest: ReturnType<typeof setTimeout> | undefined;
  let restMs = REST_AFTER_MS;

  async function catchUp(): Promise<void> {
    isAskedAgain = isReading;
    if (isReading || isOver) return;
    isReading = true;
    clearTimeout(rest);
    const isComplete = await readAll().catch((error: unknown) => {
      log.warn('linea: dati non riletti dopo il ritorno della rete', error);
      return false;
    });
    isReading = false;
    if (isAskedAgain) return catchUp();
    if (isComplete) restMs = REST_AFTER_MS;
    if (isComplete || isOver) return;
    // Out of reach once more, its return will bring us back here.
    rest = setTimeout(() => (isCloudUp() ? void catchUp() : undefined), restMs);
    restMs = Math.min(2 * restMs, LOOK_EVERY_MS);
  }

  async function readAll(): Promise<boolean> {
    await refreshSessionIdentity(services.executor, db, undefined, { staysHere: true });
    await readRights();
    const withLists = listsRead === null || msSince(listsRead) >= LISTS_EVERY_MS;
    const { ok, hasLists } = await syncEverything(db, engine, locationId, services, { onlyIfChanged: true, withLists });
    if (hasLists && withLists) listsRead = thisMoment();
    return ok;
  }

  async function readRights(): Promise<void> {
    rightsRead = thisMoment();
    // What waited for somebody with the right may have found them.
    if ((await renewRights()) && resumeParked(db) > 0) engine.kick();
  }

  const stops = [
    onCloudReturn(() => void catchUp()),
    onCloudNews(() => void catchUp()),
    // What asks for the rights may itself be refused.
    onRightRefused(() => {
      if (rightsRead === null || msSince(rightsRead) >= RIGHTS_EVERY_MS) void readRights().catch(() => {});
    }),
    followRights(db, locationId, engine.kick),
  ];
  // The first download of a new till may have been torn, and the line was well again before anybody kept up here.
  void onceDiskIsWell(() => void (isCatalogueInPart(db) && catchUp()));
  const regularly = setInterval(() => {
    if (isCloudUp() && (!hearsNews || isWaitingForRight(db))) void catchUp();
  }, LOOK_EVERY_MS);
  return () => {
    isOver = true;
    clearInterval(regularly);
    clearTimeout(rest);
    for (const stop of stops) stop();
  };
}
