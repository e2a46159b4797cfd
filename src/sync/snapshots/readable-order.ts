import type { ServerOrder } from '../../api/operations/orders/orders';
import {
  isLive,
  ORDER_ITEM_STATUSES,
  ORDER_ITEM_TYPES,
  type OrderItemStatus,
  type OrderItemType,
} from '../../domain/order-lines/order-item';
import { log } from '../../platform/log';
import type { OrderSnapshot, OrderSnapshotItem } from './order-snapshot';

// A newer cloud tells of lines of kinds that this till doesn't know.

/** Such a line is shown as one that only the cloud changes. */
const UNKNOWN_TYPE: OrderItemType = 'delivery_fee';
/** And as one that has left the till's hands. */
const UNKNOWN_STATUS: OrderItemStatus = 'fired';

const isKnown = ({ type, status }: OrderSnapshotItem) =>
  ORDER_ITEM_TYPES.includes(type) && ORDER_ITEM_STATUSES.includes(status);

const known = (item: OrderSnapshotItem): OrderSnapshotItem => ({
  ...item,
  type: ORDER_ITEM_TYPES.includes(item.type) ? item.type : UNKNOWN_TYPE,
  status: ORDER_ITEM_STATUSES.includes(item.status) ? item.status : UNKNOWN_STATUS,
});

/** The lines as far as this till can show them; as they came when the bill would then come to something else. */
export function readableItems({ id, totalCents }: ServerOrder, items: OrderSnapshotItem[]): OrderSnapshotItem[] {
  if (items.every(isKnown)) return items;
  const readable = items.map(known);
  const cents = readable.filter(isLive).reduce((sum, line) => sum + line.unitPriceCents * line.quantity, 0);
  if (cents !== totalCents) return items;
  log.warn('sync: ordine con righe di un tipo nuovo, mostrate come si può', id);
  return readable;
}

const WHOLE_NUMBERS = ['unitPriceCents', 'quantity', 'sortOrder'] as const;

/** Whether the till can read the order again once it is stored, and add it up. */
export const isReadable = ({ items, paidCents }: OrderSnapshot): boolean =>
  Number.isSafeInteger(paidCents) &&
  items.every((item) => isKnown(item) && WHOLE_NUMBERS.every((field) => Number.isSafeInteger(item[field]))) &&
  items.reduce((sum, line) => sum + Math.abs(line.unitPriceCents * line.quantity), 0) <= Number.MAX_SAFE_INTEGER;
