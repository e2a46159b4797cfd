import type { LocalDb } from '../../../store/local-db';
import { upsertItem } from '../../../store/orders/work-order-item';
import { setItemNoteCommand, setOrderNoteCommand } from '../../outbox/commands/order-commands';
import { changeOrder, rewriteOrder, type ForwardedGesture } from '../gesture';
import { changeItem } from './live-item';

export function doSetItemNote(db: LocalDb, itemId: string, note: string | null, forwarded?: ForwardedGesture): void {
  changeItem(db, itemId, forwarded, ({ item, order }, on, queue) => {
    if (item.status !== 'new') {
      throw new Error(`Row ${itemId} is ${item.status}, not new: the comanda is already printed`);
    }
    upsertItem(db, { ...item, note });
    rewriteOrder(db, order, on);
    queue(setItemNoteCommand({ ...on, note }));
  });
}

export function doSetOrderNote(db: LocalDb, orderId: string, note: string | null, forwarded?: ForwardedGesture): void {
  changeOrder(db, orderId, forwarded, (order, on, queue) => {
    rewriteOrder(db, order, on, { note });
    queue(setOrderNoteCommand({ ...on, note }));
  });
}
