import { isLive } from '../../../domain/order-lines/order-item';
import type { LocalDb } from '../../../store/local-db';
import type { WorkOrder } from '../../../store/orders/work-order';
import { readItem, type WorkOrderItem } from '../../../store/orders/work-order-item';
import type { OnItem } from '../../outbox/commands/order-commands';
import { currentLineId } from '../../cloud-ids/line-renames';
import { asOneGesture, requireOpenOrder, type ForwardedGesture, type Queue } from '../gesture';

export interface LiveItem {
  item: WorkOrderItem;
  order: WorkOrder;
}

/** The cloud has named the line anew, but a mother till that has yet to hear of it may have told of it under its old id. */
export const lineHere = (db: LocalDb, itemId: string): WorkOrderItem | null =>
  readItem(db, itemId) ?? readItem(db, currentLineId(itemId));

export function requireLiveItem(db: LocalDb, itemId: string): LiveItem {
  const item = lineHere(db, itemId);
  if (item === null) throw new Error(`No local row ${itemId}: the till cannot act on a row it does not hold`);
  if (!isLive(item)) throw new Error(`Row ${itemId} is already deleted: nothing left to change`);
  return { item, order: requireOpenOrder(db, item.orderId) };
}

/** `changeOrder` for a gesture that names only the line. */
export const changeItem = <Result>(
  db: LocalDb,
  itemId: string,
  forwarded: ForwardedGesture | undefined,
  change: (live: LiveItem, on: OnItem, queue: Queue) => Result,
): Result =>
  asOneGesture(db, forwarded, (occurredAt, queue) => {
    const live = requireLiveItem(db, itemId);
    const { item, order } = live;
    return change(live, { itemId: item.id, orderId: order.id, locationId: order.locationId, occurredAt }, queue);
  });
