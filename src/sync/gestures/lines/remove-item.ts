import { isLive } from '../../../domain/order-lines/order-item';
import type { LocalDb } from '../../../store/local-db';
import { readItems, removeItem } from '../../../store/orders/work-order-item';
import { removeOrderItemCommand } from '../../outbox/commands/order-commands';
import { changeOrder, type ForwardedGesture } from '../gesture';
import { isLiveCover } from '../order/cover-line';
import { doSetOrderPeople } from '../order/table-and-covers';
import { refuseOrphanedDiscount } from './discount-guard';
import { lineHere } from './live-item';
import { refuseChangeOfPaid } from './paid-guard';

export interface ItemRemoval {
  orderId: string;
  itemId: string;
}

export function doRemoveOrderItem(
  db: LocalDb,
  { orderId, ...removed }: ItemRemoval,
  forwarded?: ForwardedGesture,
): void {
  const line = lineHere(db, removed.itemId);
  const itemId = line?.id ?? removed.itemId;
  const cover = forwarded ? null : line;
  if (cover?.orderId === orderId && isLiveCover(cover)) return doSetOrderPeople(db, { orderId, people: 0 });

  changeOrder(db, orderId, forwarded, (_order, on, queue) => {
    const lines = readItems(db, orderId);
    const item = lines.find((line) => line.id === itemId);
    if (!item) throw new Error(`Item ${itemId} is not in order ${orderId}`);
    if (!isLive(item)) throw new Error(`Item ${itemId} is already deleted in order ${orderId}`);
    if (!forwarded) refuseChangeOfPaid(db, item);
    const left = lines.filter((line) => line.id !== itemId && line.parentId !== itemId);
    refuseOrphanedDiscount('Removing item', lines, left);
    removeItem(db, itemId);
    queue(removeOrderItemCommand({ ...on, itemId }));
  });
}
