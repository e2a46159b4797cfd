import type { LocalDb } from '../../../store/local-db';
import { readItems, upsertItem } from '../../../store/orders/work-order-item';
import { addFreeOrderItemCommand } from '../../outbox/commands/order-commands';
import { changeOrder, newEntityId, rewriteOrder, type ForwardedGesture } from '../gesture';
import { nextSortIndex } from '../lines/line-places';
import { newLine } from '../lines/new-line';
import { refuseHugeTotal } from '../lines/total-guard';

/** Something that is not on the menu, as the operator names and prices it. */
export interface FreeItem {
  orderId: string;
  name: string;
  unitPriceCents: number;
  vatRateBasisPoints: number;
  quantity: number;
  note?: string | null;
}

export function doAddFreeItem(db: LocalDb, item: FreeItem, forwarded?: ForwardedGesture): string {
  const { orderId, name, unitPriceCents, vatRateBasisPoints, quantity, note = null } = item;
  if (!Number.isSafeInteger(unitPriceCents) || unitPriceCents < 0) {
    throw new Error(`Free item price ${unitPriceCents} is not a positive amount`);
  }
  if (!Number.isSafeInteger(quantity) || quantity <= 0) {
    throw new Error(`Quantity ${quantity} is not a positive integer`);
  }
  const itemId = newEntityId(forwarded);
  return changeOrder(db, orderId, forwarded, (order, on, queue) => {
    const facts = { name, unitPriceCents, vatRateBasisPoints, quantity, note };
    const sortIndex = nextSortIndex(readItems(db, orderId));
    upsertItem(db, newLine({ ...facts, id: itemId, orderId, type: 'free', sortIndex }));
    rewriteOrder(db, order, on);
    refuseHugeTotal(db, orderId);
    queue(addFreeOrderItemCommand({ ...on, ...facts, itemId }));
    return itemId;
  });
}
