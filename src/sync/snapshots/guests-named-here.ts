import type { LocalDb } from '../../store/local-db';
import { readOrder } from '../../store/orders/work-order';
import { notDoneKindsInLane } from '../outbox/queue/outbox-queries';
import type { OrderSnapshot } from './order-snapshot';

const NAMES_GUESTS: readonly string[] = ['setOrderCustomer', 'setOrderPickup'];

/** Whether a mother till has yet to hear of something that was done here. Whom an order is for, she hears from the cloud. */
export const hasMoreThanNames = (db: LocalDb, orderId: string): boolean =>
  notDoneKindsInLane(db, orderId).some((kind) => !NAMES_GUESTS.includes(kind));

/** The order as she has it, for the guests that were named here and that nobody else knows yet. */
export function withGuestsNamedHere(db: LocalDb, snapshot: OrderSnapshot): OrderSnapshot {
  const order = notDoneKindsInLane(db, snapshot.id).length > 0 ? readOrder(db, snapshot.id) : null;
  if (order === null) return snapshot;
  const { customerId, customerName, customerPhone, scheduledAt } = order;
  return { ...snapshot, customerId, customerName, customerPhone, scheduledAt };
}
