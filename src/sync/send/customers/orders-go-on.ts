import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import { readOrder } from '../../../store/orders/work-order';
import { markPaymentRefused } from '../../../store/payments/local-payment';
import { houseInstant } from '../../../store/server-clock';
import { setOrderCustomerCommand } from '../../outbox/commands/order-commands';
import {
  discardCommandsWith,
  flag,
  leaveWithout,
  standBehindAwaited,
  standInLane,
} from '../../outbox/queue/command-moves';
import { CUSTOMER_REFUSED_RULE } from '../../outbox/queue/command-state';
import { enqueue } from '../../outbox/queue/enqueue';
import { headOfLane } from '../../outbox/queue/lane-heads';
import { waitingFor } from '../../outbox/queue/outbox-queries';
import { type QueuedCommand, inputOf } from '../../outbox/queue/queued-command';
import { paymentKeyOf } from '../payment-key';

/**
 * A customer whom the cloud refused waits for whoever corrects them, and what orders say of them waits with them. The orders
 * themselves go on: a mistyped tax code is no affair of the kitchen's, nor of the money's.
 */
export function letOrdersGoOn(db: LocalDb, customerId: string): void {
  for (const command of waitingFor(db, customerId)) {
    if (headOfLane(db, command.orderId)?.id !== command.id) continue;
    log.info('sync: cliente rifiutato, il suo ordine va avanti', { kind: command.kind, id: command.id, customerId });
    db.transaction(() => GOES_ON[command.kind]?.(db, command, customerId));
  }
}

const GOES_ON: Partial<Record<string, (db: LocalDb, command: QueuedCommand, customerId: string) => void>> = {
  setOrderCustomer: (db, { id }) => standBehindAwaited(db, id),

  /** Name, phone and time are what the kitchen and the counter go by. */
  setOrderPickup(db, command, customerId) {
    const { customerId: _, ...pickup } = inputOf(command);
    leaveWithout(db, command.id, pickup);
    const on = { orderId: command.orderId!, locationId: String(pickup.locationId), occurredAt: command.occurredAt };
    const late = setOrderCustomerCommand({ ...on, customerId, waitsForLane: on.orderId });
    enqueue(db, { ...late, orderId: customerId });
  },

  setOrderDelivery(db, command) {
    const { addressId: _, ...delivery } = inputOf(command);
    leaveWithout(db, command.id, delivery);
  },

  recordPayment(db, command, refusedId) {
    const { customerId, ...payment } = inputOf(command);
    // Somebody has chosen another one since.
    if (customerId !== refusedId) return leaveWithout(db, command.id, { customerId, ...payment });
    if (payment.emissionType !== 'invoice' && payment.method !== 'fatturaASeguire') {
      return leaveWithout(db, command.id, payment);
    }
    flag(db, command.id, `${CUSTOMER_REFUSED_RULE}: ${refusedId}`, CUSTOMER_REFUSED_RULE);
    const paymentId = paymentKeyOf(command.variables);
    if (paymentId) markPaymentRefused(db, paymentId, CUSTOMER_REFUSED_RULE, command.id, houseInstant());
  },
};

/**
 * The customer has arrived, and is told of with the other things of their order: unless it has another one by now. Null for
 * what stands there already.
 */
export function bringCustomerBack(db: LocalDb, command: QueuedCommand): 'flagged' | null {
  const { orderId, customerId } = inputOf<{ orderId: string; customerId: string }>(command);
  if (orderId === undefined || command.orderId === orderId) return null;
  const present = readOrder(db, orderId)?.customerId ?? customerId;
  if (present === customerId) standInLane(db, command.id, orderId);
  else discardCommandsWith(db, [command.id], `the order has the customer ${present} since`);
  return 'flagged';
}
