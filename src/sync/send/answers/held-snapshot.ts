import type { LocalDb } from '../../../store/local-db';
import { log } from '../../../store/log';
import { hasUnsettledCommands } from '../../outbox/queue/outbox-queries';
import { applyHeldSnapshot } from '../../snapshots/held-snapshots';

/** Writes what the cloud last said of the order, once it has heard of everything done here. */
export function applyHeldIfSettled(db: LocalDb, orderId: string | null): void {
  if (orderId === null) return;
  try {
    if (!hasUnsettledCommands(db, orderId)) applyHeldSnapshot(db, orderId);
  } catch (error) {
    log.warn("sync: fotografia dell'ordine non scritta", { orderId, error });
  }
}
