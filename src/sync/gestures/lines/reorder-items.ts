import { orderedTopLevelIds, reorderTopLevelLines } from '../../../domain/order-lines/line-order';
import { isLive } from '../../../domain/order-lines/order-item';
import type { LocalDb } from '../../../store/local-db';
import { readItems, type WorkOrderItem } from '../../../store/orders/work-order-item';
import { reorderOrderItemsCommand } from '../../outbox/commands/order-commands';
import { changeOrder, rewriteOrder, type ForwardedGesture } from '../gesture';
import { arrangeLines, courseLinesOf } from './line-places';
import { isDraggable } from './register-lines';

/** The named lines share out the places they hold, in the order named. False when they stand like that already. */
export function doReorderOrderItems(
  db: LocalDb,
  orderId: string,
  itemIds: readonly string[],
  forwarded?: ForwardedGesture,
): boolean {
  return changeOrder(db, orderId, forwarded, (order, on, queue) => {
    const lines = readItems(db, orderId);
    requireDraggable(lines, orderId, itemIds);
    const places = courseLinesOf(lines);
    const { sequence } = reorderTopLevelLines(places, itemIds);
    const current = orderedTopLevelIds(places);
    if (sequence.every((id, place) => id === current[place])) return false;
    arrangeLines(db, lines, sequence);
    rewriteOrder(db, order, on);
    queue(reorderOrderItemsCommand({ ...on, itemIds }));
    return true;
  });
}

function requireDraggable(lines: readonly WorkOrderItem[], orderId: string, itemIds: readonly string[]): void {
  const topLevel = new Map(lines.filter((line) => line.parentId === null).map((line) => [line.id, line]));
  const named = new Set<string>();
  for (const id of itemIds) {
    const line = topLevel.get(id);
    if (!line) throw new Error(`Row ${id} is not a top-level row of order ${orderId}`);
    if (!isLive(line)) throw new Error(`Row ${id} is already deleted: it has no place to move to`);
    if (!isDraggable(line)) throw new Error(`Row ${id} is a ${line.type} row: it does not move`);
    if (named.has(id)) throw new Error(`Row ${id} is named twice in one reorder`);
    named.add(id);
  }
}
