import { scaledModifierQuantity } from '../../../domain/order-lines/modifiers';
import { isLive } from '../../../domain/order-lines/order-item';
import type { LocalDb } from '../../../store/local-db';
import { readItems, upsertItem, type WorkOrderItem } from '../../../store/orders/work-order-item';
import { updateItemQuantityCommand } from '../../outbox/commands/order-commands';
import { rewriteOrder, type ForwardedGesture } from '../gesture';
import { isLiveCover } from '../order/cover-line';
import { doSetOrderPeople } from '../order/table-and-covers';
import { refuseOrphanedDiscount } from './discount-guard';
import { changeItem, lineHere } from './live-item';
import { refuseChangeOfPaid } from './paid-guard';
import { refuseHugeTotal } from './total-guard';

export function doUpdateItemQuantity(
  db: LocalDb,
  itemId: string,
  quantity: number,
  forwarded?: ForwardedGesture,
): void {
  if (!Number.isSafeInteger(quantity) || quantity <= 0) {
    throw new Error(`Quantity ${quantity} is not a positive integer`);
  }
  const cover = forwarded ? null : lineHere(db, itemId);
  if (cover && isLiveCover(cover)) return doSetOrderPeople(db, { orderId: cover.orderId, people: quantity });

  changeItem(db, itemId, forwarded, ({ item, order }, on, queue) => {
    if (!forwarded) refuseChangeOfPaid(db, item);
    const lines = readItems(db, order.id);
    const changed = withQuantity(lines, item, quantity);
    const after = lines.map((line) => changed.get(line.id) ?? line);
    // A handheld has looked at its discounts itself.
    if (!forwarded) refuseOrphanedDiscount('Quantity change', lines, after);
    for (const line of changed.values()) upsertItem(db, line);
    rewriteOrder(db, order, on);
    refuseHugeTotal(db, order.id);
    queue(updateItemQuantityCommand({ ...on, quantity }));
  });
}

/** The line and those of its modifiers whose number goes with it, as they become. */
function withQuantity(lines: readonly WorkOrderItem[], dish: WorkOrderItem, quantity: number) {
  const changed = new Map([[dish.id, { ...dish, quantity }]]);
  if (dish.quantity === quantity) return changed;
  for (const line of lines) {
    if (line.parentId !== dish.id || !isLive(line)) continue;
    const quantities = { childQuantity: line.quantity, parentQuantity: dish.quantity };
    const scaled = scaledModifierQuantity(quantities, quantity);
    if (scaled !== line.quantity) changed.set(line.id, { ...line, quantity: scaled });
  }
  return changed;
}
