import { isLive } from '../../../domain/order-lines/order-item';
import type { LocalDb } from '../../../store/local-db';
import { readItems, type WorkOrderItem } from '../../../store/orders/work-order-item';
import { doUpdateItemQuantity } from '../lines/item-quantity';
import type { LineGesture } from '../lines/line-gesture';
import { requireLiveItem } from '../lines/live-item';
import { doSetItemNote } from '../lines/notes';
import { isDraggable } from '../lines/register-lines';
import { doReorderOrderItems } from '../lines/reorder-items';
import { doAddOrderItemAtPrice } from './add-at-price';

export interface ItemSplit {
  itemId: string;
  /** The piece as a line of its own, modifiers included. */
  gesture: Omit<LineGesture, 'orderId' | 'quantity'>;
  /** Null when the piece costs what the gesture says. */
  priceCents: number | null;
  /** The account that approved the price. */
  priceSigner: string | null;
  note: string | null;
}

/** Splits one piece off a line and puts it right behind. */
export const doSplitOrderItem = (db: LocalDb, { itemId, gesture, priceCents, priceSigner, note }: ItemSplit): string =>
  db.transaction(() => {
    const { item } = requireLiveItem(db, itemId);
    if (item.parentId !== null || item.quantity < 2) {
      throw new Error(`Row ${itemId} has no second piece to split off`);
    }
    const piece = { ...gesture, orderId: item.orderId, quantity: 1 };
    const pieceId = doAddOrderItemAtPrice(db, piece, priceCents, priceSigner);
    // Only now: a discount may need every piece, and the cloud looks at it after each command.
    doUpdateItemQuantity(db, itemId, item.quantity - 1);
    if (note !== null) doSetItemNote(db, pieceId, note);
    placeBehind(db, item, pieceId);
    return pieceId;
  });

function placeBehind(db: LocalDb, { id, orderId }: WorkOrderItem, pieceId: string): void {
  const lines = readItems(db, orderId).filter((line) => line.parentId === null && isLive(line));
  const behind = lines.slice(lines.findIndex((line) => line.id === id) + 1);
  if (behind[0]?.id === pieceId) return;
  const pushedDown = behind.filter((line) => line.id !== pieceId && isDraggable(line));
  doReorderOrderItems(db, orderId, [id, pieceId, ...pushedDown.map((line) => line.id)]);
}
