import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import { readOpenOrders, readOrder } from '../../../store/orders/work-order';
import { isHandheldDevice, readSelectedLocationId } from '../../../store/settings/session-choice';
import { tillNow } from '../../../store/till-time';
import { takeBackDone } from '../../outbox/queue/command-moves';
import { doneInLane } from '../../outbox/queue/outbox-queries';
import { readServerSnapshot } from '../../snapshots/server-snapshots';
import { commandsTakenByMother } from '../../snapshots/taken-by-mother';

/** She may only have no internet, or be starting anew: told by herself, a table's new guests come after the ones before. */
const MAY_BE_BACK_WITHIN_MS = 30 * 60_000;

/**
 * A mother till took these gestures and may never come back: whoever has her place, and the cloud, hears of them from here,
 * under the ids by which each knows a command that comes twice. She tells in order: whatever followed the first that is
 * missing is missing too. `untold` are the commands that nobody else has been seen to know. Answers how many there are.
 */
export function tellInHerPlace(
  db: LocalDb,
  orderId: string,
  { takenBeforeMs = Infinity, untold = commandsTakenByMother(db, orderId) } = {},
): number {
  const isInCloud = () => readOrder(db, orderId)?.serverUpdatedAt != null || readServerSnapshot(db, orderId) !== null;
  const taken = doneInLane(db, orderId).filter(({ forwardingTerminalId }) => forwardingTerminalId !== null);
  const first = taken.findIndex(({ id, kind }) => (kind === 'createOrder' ? !isInCloud() : untold.has(id)));
  if (first < 0 || Date.parse(taken[first]!.updatedAt) > takenBeforeMs) return 0;
  const again = taken.slice(first);
  log.warn('lan: gesti presi da una cassa madre che non c’è più, si ridicono', { orderId, count: again.length });
  db.transaction(() => again.forEach((command) => takeBackDone(db, command.id)));
  return again.length;
}

/** The same for all that is open, once the orders have been read: it marks what the cloud knows. */
export const tellAllInHerPlace = (db: LocalDb, locationId: string): number =>
  tellAllOpen(db, locationId, tillNow(db) - MAY_BE_BACK_WITHIN_MS);

/** Before a handheld leaves her: as a till it may be the very one that it waits for. */
export function tellAllBeforeChange(db: LocalDb): void {
  const locationId = readSelectedLocationId(db);
  if (locationId !== null) tellAllOpen(db, locationId, Infinity);
}

function tellAllOpen(db: LocalDb, locationId: string, takenBeforeMs: number): number {
  if (!isHandheldDevice(db)) return 0;
  return readOpenOrders(db, locationId).reduce((told, { id }) => told + tellInHerPlace(db, id, { takenBeforeMs }), 0);
}
