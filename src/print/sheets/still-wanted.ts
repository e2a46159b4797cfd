import { OrderStatus } from '../../api/schema-enums';
import type { LocalDb } from '../../store/local-db';
import { readOrder, resolveOrderId } from '../../store/orders/work-order';
import { readItem, readItems } from '../../store/orders/work-order-item';
import { currentLineId } from '../../sync/cloud-ids/line-renames';
import {
  dishAsItStands,
  type OrderTicketPayload,
  type TicketItem,
  type TicketLine,
} from '../../sync/gestures/kitchen/order-ticket';

const GIVEN_UP: readonly (OrderStatus | undefined)[] = [OrderStatus.Canceled, OrderStatus.Discarded];

/**
 * The dishes of a kitchen sheet as they stand, without those that were taken off or cancelled while it waited for its
 * printer. What nobody here knows the lines of stays as it was sent, and so does how many there are of what grew. A dish
 * that the cooks may have read of stays, too, or they would take it for another: its correction tells them.
 */
export function stillWanted(db: LocalDb, { items, orderId }: OrderTicketPayload, mayBeOnPaper?: boolean): TicketItem[] {
  const asItStands = (item: TicketItem, { id, quantity }: TicketLine): TicketItem => {
    const line = readItem(db, currentLineId(id));
    // Only a cancelled order that the office has put away leaves the till within the hours of a sheet.
    if (!line) return { ...item, quantity: resolveOrderId(db, orderId) === null ? 0 : quantity };
    const isGivenUp = GIVEN_UP.includes(readOrder(db, line.orderId)?.status);
    const left = isGivenUp || line.status === 'deleted' ? 0 : Math.min(quantity, line.quantity);
    const { note, modifiers } = mayBeOnPaper ? item : dishAsItStands(line, readItems(db, line.orderId));
    return { ...item, note, modifiers, quantity: left };
  };
  return items.flatMap((item) =>
    item.lines
      ? together(item.lines.map((line) => asItStands(item, line)).filter(({ quantity }) => quantity > 0))
      : item,
  );
}

/** One of several lines of a dish may have been changed. */
function together(dishes: readonly TicketItem[]): TicketItem[] {
  const alike = new Map<string, TicketItem>();
  for (const dish of dishes) {
    const options = dish.modifiers.map(({ name, quantity }) => `${quantity} ${name}`).sort();
    const key = JSON.stringify([dish.note, options]);
    alike.set(key, { ...dish, quantity: dish.quantity + (alike.get(key)?.quantity ?? 0) });
  }
  return [...alike.values()];
}
