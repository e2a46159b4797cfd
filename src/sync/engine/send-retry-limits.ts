import { COMMAND_KINDS } from '../../domain/commands/command-kinds';
import { log } from '../../platform/log';
import { nowForAges } from '../../store/age-clock';
import type { LocalDb } from '../../store/local-db';
import { flag, requeueInterruptedSend } from '../outbox/queue/command-moves';
import { RETRIES_EXHAUSTED_RULE, SEND_INTERRUPTED_RULE } from '../outbox/queue/command-state';
import { nextSendable } from '../outbox/queue/next-sendable';
import { flaggedCommands } from '../outbox/queue/outbox-queries';
import type { QueuedCommand } from '../outbox/queue/queued-command';
import { autoDiscardFlaggedGesture } from '../send/discards/discard-flagged';
import { letServicePass } from '../send/refusals/mending/let-service-pass';

/** No call takes that long: the app was closed, or the device went dark. */
export const STALE_SEND_MS = 120_000;
export const MAX_SEND_INTERRUPTIONS = 3;
export const MAX_SEND_ATTEMPTS = 20;
export const AUTO_DISCARD_AFTER_MS = 86_400_000;

/** What the cloud does once, however often it arrives. Of a kind that this version doesn't know, nobody can say. */
export const RESENDABLE_AFTER_INTERRUPTION: ReadonlySet<string> = new Set(COMMAND_KINDS);

/**
 * Answers the commands that may leave now, after taking out of the way what would never get anywhere. `uploadingId` is the
 * upload in flight, which may take its time.
 */
export function applyBounds(db: LocalDb, now: number, uploadingId: string | null): QueuedCommand[] {
  letServicePass(db);
  autoDiscardAbandoned(db, nowForAges(now));
  const heads = nextSendable(db);
  const bounded = heads.filter((head) => head.id !== uploadingId && boundHead(db, head, now));
  return bounded.length === 0 ? heads : nextSendable(db);
}

/** Answers whether the command was moved. */
function boundHead(db: LocalDb, head: QueuedCommand, now: number): boolean {
  if (head.state === 'sending' && now - Date.parse(head.updatedAt) > STALE_SEND_MS) {
    settleInterruptedSend(db, head);
    return true;
  }
  return flagExhausted(db, head);
}

export function flagExhausted(db: LocalDb, command: QueuedCommand): boolean {
  const { attempts, lastError } = command;
  if (attempts < MAX_SEND_ATTEMPTS) return false;
  const why = `refused repeatedly: ${attempts} attempts, last error: ${lastError ?? '(none recorded)'}`;
  flag(db, command.id, why, RETRIES_EXHAUSTED_RULE);
  return true;
}

function settleInterruptedSend(db: LocalDb, command: QueuedCommand): void {
  const { id, kind, updatedAt, interruptedSends } = command;
  const inARow = interruptedSends + 1;
  const why =
    `stale send: this command has been "sending" since ${updatedAt}, longer than the ${STALE_SEND_MS}ms a send can take,` +
    ` so the app most likely stopped mid-send (${inARow} in a row)`;
  if (inARow >= MAX_SEND_INTERRUPTIONS || !RESENDABLE_AFTER_INTERRUPTION.has(kind)) {
    flag(db, id, why, SEND_INTERRUPTED_RULE);
    return;
  }
  log.warn('sync: invio interrotto a metà (app chiusa o cassa spenta), si rimanda', { kind, id, inARow });
  requeueInterruptedSend(db, id, why);
}

/** After a day nobody remembers the gesture, and its table wants to go on. */
function autoDiscardAbandoned(db: LocalDb, now: number | null): void {
  if (now === null) return;
  const handled = new Set<string>();
  for (const flagged of flaggedCommands(db)) {
    const { id, kind, orderId, rule, lastError, occurredAt, updatedAt } = flagged;
    // The device may have been set right since it was flagged.
    const ageMs = now - Math.max(Date.parse(updatedAt), Date.parse(occurredAt));
    if (handled.has(orderId) || !(ageMs > AUTO_DISCARD_AFTER_MS)) continue;
    const why = `${rule ?? 'no rule'}: ${lastError ?? 'no reason recorded'}`;
    const scope = autoDiscardFlaggedGesture(db, flagged, `auto-discarded: flagged since ${updatedAt} (${why})`);
    if (!scope) continue;
    // What it took along is in the list as well, so the lane has its next turn in the next pass.
    handled.add(orderId);
    const { along } = scope;
    log.warn('sync: gesto fermo da più di un giorno, scartato in automatico', { kind, id, orderId, rule, along });
  }
}
