import { OrderStatus } from '../../api/schema-enums';
import type { LocalDb } from '../../store/local-db';
import { readOrder, resolveOrderId } from '../../store/orders/work-order';
import { readItem } from '../../store/orders/work-order-item';
import { currentLineId } from '../../sync/cloud-ids/line-renames';
import type { OrderTicketPayload, TicketItem } from '../../sync/gestures/kitchen/order-ticket';

const GIVEN_UP: readonly (OrderStatus | undefined)[] = [OrderStatus.Canceled, OrderStatus.Discarded];

/**
 * The dishes of a kitchen sheet without those that were taken off or cancelled while it waited for its printer. What nobody
 * here knows the lines of stays as it was sent, and so does what has moved to another order, was paid, or grew.
 */
export function stillWanted(db: LocalDb, { items, orderId }: OrderTicketPayload): TicketItem[] {
  const leftOf = ({ id, quantity }: { id: string; quantity: number }): number => {
    const line = readItem(db, currentLineId(id));
    // Only a cancelled order that the office has put away leaves the till within the hours of a sheet.
    if (!line) return resolveOrderId(db, orderId) === null ? 0 : quantity;
    const isGivenUp = GIVEN_UP.includes(readOrder(db, line.orderId)?.status);
    return isGivenUp || line.status === 'deleted' ? 0 : Math.min(quantity, line.quantity);
  };
  return items.flatMap((item) => {
    if (!item.lines) return [item];
    const quantity = item.lines.reduce((sum, line) => sum + leftOf(line), 0);
    return quantity > 0 ? [{ ...item, quantity }] : [];
  });
}
