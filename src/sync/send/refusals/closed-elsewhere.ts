import { OrderStatus } from '../../../api/schema-enums';
import type { LocalDb } from '../../../store/local-db';
import { discardFlagged, flag, giveUp } from '../../outbox/queue/command-moves';
import { UNPAID_CLOSING_RULE } from '../../outbox/queue/command-state';
import { givenBackCentsAt, queuedInLane } from '../../outbox/queue/outbox-queries';
import { noteOutcomeFacts } from '../../outbox/queue/unseen-outcomes';
import { setLocalOrderStatus } from '../discards/set-local-order-status';
import { lateDishes } from './late-dishes';

/** What guests may have eaten, and find on no bill. */
const ADDS_DISH: ReadonlySet<string> = new Set(['addOrderItem', 'addFreeOrderItem']);

/**
 * Another till has closed the bill with all that was paid, while this one gave some of it back: that is missing now. False
 * where nobody had anything back.
 */
export function tellGivenBack(db: LocalDb, closingId: string, text: string): boolean {
  const cents = givenBackCentsAt(db, closingId);
  if (cents === 0) return false;
  noteOutcomeFacts(db, closingId, { cents });
  giveUp(db, closingId, UNPAID_CLOSING_RULE, text);
  return true;
}

/**
 * Ends an order here that has ended elsewhere, and gives up what was still to be done on it. Money taken here goes on: the
 * cloud asks about it. Runs in the caller's transaction.
 */
export function closeOrderClosedElsewhere(
  db: LocalDb,
  orderId: string,
  text: string,
  status: OrderStatus = OrderStatus.Closed,
): void {
  const late = queuedInLane(db, orderId).filter(({ kind }) => kind !== 'recordPayment');
  const dishes = lateDishes(db, orderId, late);
  for (const { id, kind } of late) {
    const facts = dishes.get(id);
    if (facts) noteOutcomeFacts(db, id, facts);
    // Discarded with this rule, they are what the screens tell the person who did them.
    if (facts || ADDS_DISH.has(kind)) giveUp(db, id, 'order_not_open', text);
    else if (!tellGivenBack(db, id, text)) {
      flag(db, id, text, 'order_not_open');
      discardFlagged(db, id);
    }
  }
  setLocalOrderStatus(db, orderId, status);
}
