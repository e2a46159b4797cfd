import type { LocalDb } from '../../store/local-db';
import { isMediaLane, MEDIA_LANE_PREFIX } from '../outbox/lanes';
import { QUEUED } from '../outbox/queue/command-state';
import { nextSendable } from '../outbox/queue/next-sendable';
import type { QueuedCommand } from '../outbox/queue/queued-command';
import { flagExhausted } from './outbox-bounds';
import { backoffMs } from './pass-loop';

/** Most tills never have any, and then this is all they pay for it. */
export const hasUploads = (db: LocalDb): boolean =>
  db.all(`SELECT 1 FROM outbox_command WHERE state IN ${QUEUED} AND order_id GLOB '${MEDIA_LANE_PREFIX}*' LIMIT 1`)
    .length > 0;

const uploadHeads = (db: LocalDb) => nextSendable(db).filter(({ orderId }) => isMediaLane(orderId));

export function boundUploads(db: LocalDb): void {
  for (const head of uploadHeads(db)) flagExhausted(db, head);
}

/** Each upload waits out its own refusals, so that one bad photograph doesn't hold up the others. */
export const uploadDueAtMs = ({ attempts, updatedAt }: QueuedCommand): number =>
  attempts === 0 ? 0 : Date.parse(updatedAt) + backoffMs(attempts) || 0;

/** How long until an upload that waits has its turn; null when none waits. */
export function msToNextUpload(db: LocalDb, now: number): number | null {
  // One may have come due since the pass looked for it.
  const waits = uploadHeads(db).map((head) => Math.max(uploadDueAtMs(head) - now, 1));
  return waits.length > 0 ? Math.min(...waits) : null;
}
