import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import { readOpenOrders, readOrder } from '../../../store/orders/work-order';
import { isHandheldDevice } from '../../../store/settings/session-choice';
import { tillNow } from '../../../store/till-time';
import { takeBackDone } from '../../outbox/queue/command-moves';
import { doneInLane } from '../../outbox/queue/outbox-queries';
import { readServerSnapshot } from '../../snapshots/server-snapshots';
import { MAKES_DISH } from '../../snapshots/taken-by-mother';

/** She may only have no internet, or be starting anew: told by herself, a table's new guests come after the ones before. */
const MAY_BE_BACK_WITHIN_MS = 30 * 60_000;

/**
 * A mother till took these gestures and may never come back: whoever has her place, and the cloud, hears of them from here,
 * under the ids by which each knows a command that comes twice. She tells in order: whatever followed the first that is
 * missing is missing too. Answers how many there are.
 */
export function tellInHerPlace(db: LocalDb, orderId: string, takenBeforeMs = Infinity): number {
  const isInCloud = () => readOrder(db, orderId)?.serverUpdatedAt != null || readServerSnapshot(db, orderId) !== null;
  const taken = doneInLane(db, orderId).filter(({ forwardingTerminalId }) => forwardingTerminalId !== null);
  const first = taken.findIndex(({ kind }) => (kind === 'createOrder' ? !isInCloud() : MAKES_DISH.includes(kind)));
  if (first < 0 || Date.parse(taken[first]!.updatedAt) > takenBeforeMs) return 0;
  const untold = taken.slice(first);
  log.warn('lan: gesti presi da una cassa madre che non c’è più, si ridicono', { orderId, count: untold.length });
  db.transaction(() => untold.forEach((command) => takeBackDone(db, command.id)));
  return untold.length;
}

/** The same for all that is open, once the orders have been read: it marks what the cloud knows. */
export function tellAllInHerPlace(db: LocalDb, locationId: string): number {
  if (!isHandheldDevice(db)) return 0;
  const takenBeforeMs = tillNow(db) - MAY_BE_BACK_WITHIN_MS;
  return readOpenOrders(db, locationId).reduce((told, { id }) => told + tellInHerPlace(db, id, takenBeforeMs), 0);
}
