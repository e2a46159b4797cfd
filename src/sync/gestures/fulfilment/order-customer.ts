import { OrderStatus } from '../../../api/schema-enums';
import type { LocalDb } from '../../../store/local-db';
import { setOrderCustomerCommand, setOrderPickupCommand, type Pickup } from '../../outbox/commands/order-commands';
import { currentCustomerId } from '../../cloud-ids/customer-renames';
import { laneToWaitFor } from '../../outbox/queue/lanes-to-wait-for';
import { asOneGesture, changeOrder, requireOrder, rewriteOrder } from '../gesture';

export interface OrderCustomerRequest {
  orderId: string;
  locationId: string;
  /** Null takes the customer off the order. */
  customerId: string | null;
}

export type PickupRequest = Omit<Pickup, 'occurredAt' | 'waitsForLane'>;

export function doSetOrderPickup(db: LocalDb, request: PickupRequest): void {
  const { orderId, locationId, customerId, customerName, customerPhone, scheduledAt } = request;
  changeOrder(db, orderId, undefined, (order, on, queue) => {
    const customer = customerId === undefined ? {} : { customerId: presentId(customerId) };
    const pickup = { ...customer, customerName, customerPhone, scheduledAt };
    rewriteOrder(db, order, on, pickup);
    queue(setOrderPickupCommand({ ...on, ...pickup, locationId, waitsForLane: customerLane(db, customerId) }));
  });
}

/** Also for an order that is closed: people ask for their name on it when they have paid. */
export function doSetOrderCustomer(db: LocalDb, request: OrderCustomerRequest): void {
  const { orderId, locationId } = request;
  asOneGesture(db, undefined, (occurredAt, queue) => {
    const on = { orderId, locationId, occurredAt };
    const order = requireOrder(db, orderId);
    if (order.status === OrderStatus.Canceled) {
      throw new Error(`Order ${orderId} is canceled: the till cannot act on it`);
    }
    const customerId = presentId(request.customerId);
    rewriteOrder(db, order, on, { customerId });
    queue(setOrderCustomerCommand({ ...on, customerId, waitsForLane: customerLane(db, customerId) }));
  });
}

const presentId = (customerId: string | null) => customerId && currentCustomerId(customerId);

/** The cloud has to know a customer before it hears of their order. */
export const customerLane = (db: LocalDb, customerId: string | null | undefined) =>
  customerId ? laneToWaitFor(db, customerId) : null;
