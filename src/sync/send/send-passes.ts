import type { LocalDb } from '../../store/local-db';
import { isMediaLane } from '../outbox/lanes';
import { nextSendable } from '../outbox/queue/next-sendable';
import type { QueuedCommand } from '../outbox/queue/queued-command';
import type { CommandSender } from './command-sender';
import { sendOne } from './send-one';
import { emptyTally, type SendTally } from './send-outcome';

/** What a command pass may send now. Media have a pass of their own, so that no photograph holds up an order. */
export const roundHeads = (db: LocalDb): QueuedCommand[] =>
  nextSendable(db).filter((head) => !isMediaLane(head.orderId));

/** Sends one command of each lane: what was queued behind them goes with the next pass. */
export async function sendAll(sender: CommandSender, db: LocalDb, heads = roundHeads(db)): Promise<SendTally> {
  const tally = emptyTally();
  for (const head of heads) {
    const outcome = await sendOne(sender, db, head);
    if (outcome) tally[outcome] += 1;
  }
  return tally;
}

export interface MediaUploadHooks {
  isDue?(command: QueuedCommand): boolean;
  /** Told which command is in flight; null when it no longer is. */
  onSending?(id: string | null): void;
  onSent?(): void;
}

/** Sends all media that are due, each once. */
export async function sendMediaUploads(
  sender: CommandSender,
  db: LocalDb,
  { isDue = () => true, onSending, onSent }: MediaUploadHooks = {},
): Promise<SendTally> {
  const tally = emptyTally();
  const tried = new Set<string>();
  const nextUpload = () =>
    nextSendable(db).find((head) => isMediaLane(head.orderId) && !tried.has(head.id) && isDue(head));

  for (let upload = nextUpload(); upload; upload = nextUpload()) {
    tried.add(upload.id);
    onSending?.(upload.id);
    const outcome = await sendOne(sender, db, upload).finally(() => onSending?.(null));
    if (outcome) tally[outcome] += 1;
    if (outcome === 'sent') onSent?.();
  }
  return tally;
}
