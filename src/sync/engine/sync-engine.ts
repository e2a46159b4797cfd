import type { LocalDb } from '../../store/local-db';
import { log } from '../../store/log';
import { isMediaLane } from '../outbox/lanes';
import { flaggedCount, pendingCount } from '../outbox/queue/outbox-queries';
import type { QueuedCommand } from '../outbox/queue/queued-command';
import type { CommandSender } from '../send/command-sender';
import { messageOf } from '../send/message-of';
import { emptyTally, tried, type SendTally } from '../send/send-outcome';
import { roundHeads, sendAll, sendMediaUploads } from '../send/send-passes';
import { applyBounds } from './outbox-bounds';
import { createPassLoop, type NextPass } from './pass-loop';
import { createPruning } from './pruning';
import { createStatusBoard, type SyncStatus, type SyncStatusListener } from './sync-status';
import { boundUploads, msToNextUpload, uploadDueAtMs } from './upload-turns';

/** How long commands wait that nothing moves but time or a person. */
export const SYNC_POLL_MS = 30_000;

/** A pass's outcomes, and those among them that say whether the cloud can be reached. */
export interface RoadTally {
  tally: SendTally;
  viaServer: SendTally;
}

/** The way that commands take: to the cloud, or on a handheld mostly to its mother till. */
export type SyncRoad = (sender: CommandSender, db: LocalDb, heads: QueuedCommand[]) => Promise<RoadTally>;

const toTheCloud: SyncRoad = async (sender, db, heads) => {
  const tally = await sendAll(sender, db, heads);
  return { tally, viaServer: tally };
};

export interface SyncEngine {
  start(): void;
  /** What is being sent goes on to its end, and nothing follows it. */
  stop(): void;
  /** Something is queued: sends it now. A stopped engine does so once. */
  kick(): void;
  clearLastError(): void;
  /** For whoever asked the cloud something by another way. */
  noteServerReached(online: boolean): void;
  subscribe(listener: SyncStatusListener): () => void;
  status(): SyncStatus;
  /** Holds from the next pass on; null is the way to the cloud. */
  setRoad(road: SyncRoad | null): void;
}

/** Drains the outbox: in one loop the commands, in another the media of field work. */
export function createSyncEngine(cloud: CommandSender, db: LocalDb): SyncEngine {
  let isStarted = false;
  let road = toTheCloud;
  let uploadingId: string | null = null;
  let lastAttemptAt: string | null = null;
  let lastError: string | null = null;

  const counts = () => ({ pending: pendingCount(db), flagged: flaggedCount(db) });
  const board = createStatusBoard({ online: false, contacted: false, ...counts(), lastAttemptAt, lastError });
  const pruneIfDue = createPruning(db);

  const uploadSender: CommandSender = {
    ...cloud,
    execute(document, variables, options) {
      lastAttemptAt = new Date().toISOString();
      return cloud.execute(document, variables, options);
    },
  };
  const commandSender: CommandSender = {
    ...cloud,
    async execute(document, variables, options) {
      try {
        return await uploadSender.execute(document, variables, options);
      } catch (error) {
        lastError = messageOf(error);
        throw error;
      }
    },
  };
