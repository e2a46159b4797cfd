import type { LocalDb } from '../../store/local-db';
import { isMediaLane, MEDIA_LANE_PREFIX } from '../outbox/lanes';
import { QUEUED } from '../outbox/queue/command-state';
import { nextSendable } from '../outbox/queue/next-sendable';
import { flagExhausted } from './send-retry-limits';
import { msToNextTurn } from './turns';

/** Most tills never have any, and then this is all they pay for it. */
export const hasUploads = (db: LocalDb): boolean =>
  db.all(`SELECT 1 FROM outbox_command WHERE state IN ${QUEUED} AND order_id GLOB '${MEDIA_LANE_PREFIX}*' LIMIT 1`)
    .length > 0;

const uploadHeads = (db: LocalDb) => nextSendable(db).filter(({ orderId }) => isMediaLane(orderId));

export function boundUploads(db: LocalDb): void {
  for (const head of uploadHeads(db)) flagExhausted(db, head);
}

export const msToNextUpload = (db: LocalDb, now: number): number | null => msToNextTurn(uploadHeads(db), now);
