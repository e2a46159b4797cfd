import { OrderStatus } from '../../../api/schema-enums';
import type { LocalDb } from '../../../store/local-db';
import { discardFlagged, flag } from '../../outbox/queue/command-moves';
import { queuedInLane } from '../../outbox/queue/outbox-queries';
import { ORDER_LANE_KINDS } from '../discards/discardable-kinds';
import { endLocalOrder } from '../discards/end-local-order';

/**
 * Ends an order here that has ended elsewhere, and gives up what was still to be done on it; answers false, and leaves
 * everything to a person, when there is money among that. Runs in the caller's transaction.
 */
export function closeOrderClosedElsewhere(
  db: LocalDb,
  orderId: string,
  text: string,
  status: OrderStatus = OrderStatus.Closed,
): boolean {
  const queued = queuedInLane(db, orderId);
  if (!queued.every(({ kind }) => ORDER_LANE_KINDS.has(kind))) return false;
  for (const { id } of queued) {
    // Discarded with this rule, they are what the screens tell the person who did them.
    flag(db, id, text, 'order_not_open');
    discardFlagged(db, id);
  }
  endLocalOrder(db, orderId, status);
  return true;
}
