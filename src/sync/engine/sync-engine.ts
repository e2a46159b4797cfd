import { isCloudUp, onCloudReturn } from '../../api/cloud-line';
import type { LocalDb } from '../../store/local-db';
import { tillNow } from '../../store/till-time';
import { houseInstant } from '../../store/server-clock';
import { isMediaLane } from '../outbox/lanes';
import { holdCommand } from '../outbox/held-commands';
import { flaggedCount, pendingCount, readCommand } from '../outbox/queue/outbox-queries';
import type { QueuedCommand } from '../outbox/queue/queued-command';
import type { CommandSender } from '../send/command-sender';
import { messageOf } from '../../domain/message-of';
import { tried, type SendTally } from '../send/send-outcome';
import { roundHeads, sendAll, sendMediaUploads } from '../send/send-passes';
import { applyBounds } from './send-retry-limits';
import { createPassLoop, type NextPass } from './pass-loop';
import { createPruning } from './pruning';
import { createStatusBoard, type SyncStatus, type SyncStatusListener } from './sync-status';
import { dueAtMs, msToNextTurn } from './turns';
import { boundUploads, hasUploads, msToNextUpload } from './upload-turns';

const MUTE_FOR_MS = 10_000;
/** How soon to look again after commands that only time or a person can move. */
export const SYNC_POLL_MS = 30_000;

/**
 * The way that the heads of the lanes take: to the cloud, or on a handheld to its mother till. `viaServer` are the
 * outcomes that tell whether the cloud can be reached, when not all of them do.
 */
export type SyncRoad = (
  sender: CommandSender,
  db: LocalDb,
  heads: QueuedCommand[],
) => Promise<SendTally & { viaServer?: SendTally }>;

export interface SyncEngine {
  start(): void;
  /** What is being sent goes on to its end, and nothing follows it. */
  stop(): void;
  /** Something is queued: sends it now. A stopped engine does so once. */
  kick(): void;
  clearLastError(): void;
  /** For whoever has asked the cloud something themselves. */
  noteServerReached(online: boolean): void;
  subscribe(listener: SyncStatusListener): () => void;
  status(): SyncStatus;
  /** Holds from the next pass on; null leads to the cloud. */
  setRoad(road: SyncRoad | null): void;
}

/** Drains the outbox, in one loop the commands and in another the media of field work. */
export function createSyncEngine(cloud: CommandSender, db: LocalDb): SyncEngine {
  let isStarted = false;
  let stopListening = () => {};
  let road: SyncRoad = sendAll;
  let uploadingId: string | null = null;
  let lastAttemptAt: string | null = null;
  let lastError: string | null = null;

  const counts = () => ({ pending: pendingCount(db), flagged: flaggedCount(db) });
  const board = createStatusBoard({ online: false, contacted: false, ...counts(), lastAttemptAt, lastError });
  const pruneIfDue = createPruning(db);

  const uploadSender: CommandSender = {
    ...cloud,
    execute(document, variables, options) {
      lastAttemptAt = houseInstant();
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

  const goOn = () => isStarted;
  const commands = createPassLoop({
    run: commandPass,
    goOn,
    failureText: 'sync: il giro è fallito, la coda non è avanzata',
    onFailure: (error) => {
      lastError = messageOf(error);
      board.publish({ lastAttemptAt, lastError });
    },
  });
  const uploads = createPassLoop({ run: uploadPass, goOn, failureText: 'sync: il giro dei caricamenti è fallito' });

  async function commandPass(): Promise<NextPass> {
    const now = tillNow(db);
    const heads = applyBounds(db, now, uploadingId).filter(({ orderId }) => !isMediaLane(orderId));
    pruneIfDue();
    const isDue = (head: QueuedCommand) => dueAtMs(head) <= now;
    const due = heads.filter(isDue);
    const tally = await road(commandSender, db, due);
    if (tally.sent > 0) lastError = null;
    else lastError ??= roundHeads(db).find((head) => head.lastError)?.lastError ?? null;

    const { viaServer = tally } = tally;
    publish(viaServer, onlineAfter(viaServer));
    if (isStarted) uploads.kickUnlessInTrouble();
    // What a mother till takes needn't wait until the cloud is well.
    if (tally.sent > viaServer.sent) return 'at once';
    if (viaServer.sent > 0 && viaServer.unanswered > 0) {
      letOthersPass(due);
      return 'at once';
    }
    if (tried(tally) > 0) return nextAfter(tally);
    const { pending, flagged } = board.status();
    const waiting = heads.filter((head) => !isDue(head));
    return msToNextTurn(waiting, tillNow(db)) ?? (pending + flagged > 0 ? SYNC_POLL_MS : null);
  }

  /** The line is well: what alone went unanswered has its next turn later, and holds up no other order. */
  function letOthersPass(heads: readonly QueuedCommand[]): void {
    const nextTurn = tillNow(db) + MUTE_FOR_MS;
    for (const { id } of heads) if (readCommand(db, id)?.state === 'pending') holdCommand(id, nextTurn);
  }

  async function uploadPass(): Promise<NextPass> {
    if (!hasUploads(db)) return null;
    boundUploads(db);
    const tally = await sendMediaUploads(uploadSender, db, {
      isDue: (command) => dueAtMs(command) <= tillNow(db),
      onSending: (id) => (uploadingId = id),
      // What names the picture has waited for it.
      onSent: () => isStarted && commands.kick(),
    });
    if (tried(tally) === 0) return msToNextUpload(db, tillNow(db));
    // A big file can fail on a line that carries every order.
    publish(tally, board.status().online || onlineAfter(tally));
    return nextAfter(tally);
  }

  function onlineAfter(tally: SendTally): boolean {
    return hasAnswer(tally) || (isCloudUp() ?? (tally.unanswered === 0 && board.status().online));
  }

  function publish(tally: SendTally, online: boolean): void {
    const contacted = board.status().contacted || hasAnswer(tally) || tally.unanswered > 0;
    board.publish({ online, contacted, ...counts(), lastAttemptAt, lastError });
  }

  const kick = () => {
    commands.kick();
    uploads.kickUnlessInTrouble();
  };

  return {
    start() {
      if (isStarted) return;
      isStarted = true;
      kick();
      // What was done in a cellar doesn't wait out the last try there.
      stopListening = onCloudReturn(() => {
        commands.kick();
        uploads.kick();
      });
    },
    stop() {
      isStarted = false;
      stopListening();
      commands.stop();
      uploads.stop();
    },
    kick,
    clearLastError() {
      if (lastError === null) return;
      lastError = null;
      board.publish({ ...counts(), lastAttemptAt, lastError });
    },
    noteServerReached: (online) => board.publish({ online, contacted: true }),
    subscribe: board.subscribe,
    status: board.status,
    setRoad: (next) => void (road = next ?? sendAll),
  };
}

/** A flagged command may have been stopped on the till itself, so it says nothing. */
const hasAnswer = ({ sent, retried, parked }: SendTally): boolean => sent + retried + parked > 0;

/** What was only stopped on the till may be taken up again right away: in between, a finger gets its turn. */
const BREATH_MS = 50;

function nextAfter({ sent, retried, unanswered }: SendTally): NextPass {
  if (retried + unanswered > 0) return 'after trouble';
  return sent > 0 ? 'at once' : BREATH_MS;
}
