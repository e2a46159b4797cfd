import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { pruneClosedOrders } from '../../store/orders/order-removal';
import { pruneSettledCommands } from '../outbox/queue/prune-settled-commands';
import { messageOf } from '../../domain/message-of';

export const PRUNE_EVERY_MS = 3_600_000;

/** Keeps the till's file from growing with its past. */
export function createPruning(db: LocalDb): (now: number) => void {
  let prunedAt: number | null = null;

  return (now) => {
    // A clock that was set back must not keep it waiting for the old hour to come round again.
    if (prunedAt !== null && now >= prunedAt && now - prunedAt < PRUNE_EVERY_MS) return;
    prunedAt = now;
    try {
      const removed = pruneSettledCommands(db, now) + pruneClosedOrders(db, now);
      if (removed > 0)
        log.info('sync: tolte le righe vecchie (comandi accettati, comande stampate, fotografie)', removed);
    } catch (error) {
      log.error('sync: potatura della coda non riuscita', messageOf(error));
    }
  };
}
