import type { LocalDb } from '../../store/local-db';
import { isMediaLane } from '../outbox/lanes';
import { nextSendable } from '../outbox/queue/next-sendable';
import type { QueuedCommand } from '../outbox/queue/queued-command';
import { flagExhausted } from './outbox-bounds';
import { backoffMs } from './pass-loop';

const uploadHeads = (db: LocalDb) => nextSendable(db).filter(({ orderId }) => isMediaLane(orderId));

/** Each upload waits out its own refusals, so that one bad photograph doesn't hold up the others. */
export function uploadDueAtMs({ attempts, updatedAt }: QueuedCommand): number {
  return attempts === 0 ? 0 : Date.parse(updatedAt) + backoffMs(attempts) || 0;
}

export function boundUploads(db: LocalDb): void {
  for (const head of uploadHeads(db)) flagExhausted(db, head);
}

/** How long until an upload that waits has its turn; null when none waits. */
export function msToNextUpload(db: LocalDb, now: number): number | null {
  const waits = uploadHeads(db)
    .map((head) => uploadDueAtMs(head) - now)
    .filter((ms) => ms > 0);
  return waits.length === 0 ? null : Math.min(...waits);
}
