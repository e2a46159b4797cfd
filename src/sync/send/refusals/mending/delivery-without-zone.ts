import type { JsonObject } from '../../../../domain/json';
import { isLive } from '../../../../domain/order-lines/order-item';
import type { LocalDb } from '../../../../store/local-db';
import { readItems, removeItem } from '../../../../store/orders/work-order-item';
import { doAddFreeItem } from '../../../gestures/prices/add-free-item';
import { pendingKinds } from '../../../outbox/queue/outbox-queries';
import type { QueuedCommand } from '../../../outbox/queue/queued-command';

const ENDS_BILL: ReadonlySet<string> = new Set(['recordPayment', 'closeOrder']);

/** The courier goes all the same, for the fee that the guest was told. What they have paid already comes onto the bill with the payment. */
export function deliveryWithoutZone(db: LocalDb, { orderId }: QueuedCommand, input: JsonObject): JsonObject {
  const fee = readItems(db, orderId!).find((line) => line.type === 'delivery_fee' && isLive(line));
  if (fee && !pendingKinds(db, orderId!).some((kind) => ENDS_BILL.has(kind))) {
    const { name, unitPriceCents, vatRateBasisPoints } = fee;
    removeItem(db, fee.id);
    doAddFreeItem(db, { orderId: orderId!, name, unitPriceCents, vatRateBasisPoints, quantity: 1 });
  }
  return { ...input, deliveryZoneId: null };
}
