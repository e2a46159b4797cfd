import { nowForAges } from '../../store/age-clock';
import type { LocalDb } from '../../store/local-db';
import { tillNow } from '../../store/till-time';
import { log } from '../../platform/log';
import { msSince, thisMoment, type Moment } from '../../platform/steady-clock';
import { pruneClosedOrders } from '../../store/orders/order-removal';
import { raiseUnregisteredCardMarker } from '../../store/settings/unregistered-card-marker';
import { pruneSettledCommands } from '../outbox/queue/prune-settled-commands';
import { messageOf } from '../../domain/message-of';

export const PRUNE_EVERY_MS = 3_600_000;

/** Keeps the till's file from growing with its past. */
export function createPruning(db: LocalDb): () => void {
  let prunedAt: Moment | null = null;

  return () => {
    if (prunedAt !== null && msSince(prunedAt) < PRUNE_EVERY_MS) return;
    const now = nowForAges(tillNow(db));
    if (now === null) return;
    prunedAt = thisMoment();
    try {
      const removed = pruneSettledCommands(db, now) + pruneClosedOrders(db, now);
      raiseUnregisteredCardMarker(db);
      if (removed > 0)
        log.info('sync: tolte le righe vecchie (comandi accettati, comande stampate, fotografie)', removed);
    } catch (error) {
      log.error('sync: potatura della coda non riuscita', messageOf(error));
    }
  };
}
