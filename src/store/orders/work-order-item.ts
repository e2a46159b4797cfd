import {
  ORDER_ITEM_STATUSES,
  ORDER_ITEM_TYPES,
  type OrderItemStatus,
  type OrderItemType,
} from '../../domain/order-lines/order-item';
import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';
import { memberOf, rowCodec, safeInteger, text, textList, textOrNull } from '../row-codec';

export interface WorkOrderItem {
  id: string;
  orderId: string;
  /** The dish that this line is a modifier of. */
  parentId: string | null;
  type: OrderItemType;
  /** A removed line stays as "deleted" until the cloud no longer lists it. */
  status: OrderItemStatus;
  productId: string | null;
  name: string;
  /** VAT included; negative on a discount. */
  unitPriceCents: number;
  quantity: number;
  vatRateBasisPoints: number;
  sortIndex: number;
  note: string | null;
  /** When the course was called, on its marker and on the lines it sent. */
  coursePrintedAt: string | null;
  primaryDepartmentIds: readonly string[];
  secondaryDepartmentIds: readonly string[];
}

const ITEMS = rowCodec<WorkOrderItem>('work_order_item', {
  id: text,
  orderId: text,
  parentId: textOrNull,
  type: memberOf(ORDER_ITEM_TYPES),
  status: memberOf(ORDER_ITEM_STATUSES),
  productId: textOrNull,
  name: text,
  unitPriceCents: safeInteger,
  quantity: safeInteger,
  vatRateBasisPoints: safeInteger,
  sortIndex: safeInteger,
  note: textOrNull,
  coursePrintedAt: textOrNull,
  primaryDepartmentIds: textList,
  secondaryDepartmentIds: textList,
});

const LINES_OF_ORDER = `${ITEMS.select} WHERE order_id = ? ORDER BY sort_index, id`;
const LINE_BY_ID = `${ITEMS.select} WHERE id = ?`;

/** Every line of the order, the deleted ones too. */
export const readItems = (db: LocalDb, orderId: string): readonly WorkOrderItem[] =>
  cachedRead(db, `items:${orderId}`, () => db.all(LINES_OF_ORDER, [orderId]).map(ITEMS.decode));

export const readItem = (db: LocalDb, itemId: string): WorkOrderItem | null =>
  db.all(LINE_BY_ID, [itemId]).map(ITEMS.decode)[0] ?? null;

export const upsertItem = (db: LocalDb, item: WorkOrderItem) => ITEMS.upsert(db, item);

/** Deletes the line for people, with its modifiers; the rows stay. */
export function removeItem(db: LocalDb, itemId: string): void {
  // Looked up within the order: nothing leads from a dish to its modifiers but a walk through the lines of every order.
  db.run(
    `UPDATE work_order_item SET status = 'deleted'
      WHERE order_id = (SELECT order_id FROM work_order_item WHERE id = ?) AND (id = ? OR parent_id = ?)`,
    [itemId, itemId, itemId],
  );
}

/** Deletes the rows that the cloud no longer lists, and answers how many there were. */
export const removeItemsAbsentFrom = (db: LocalDb, orderId: string, ids: readonly string[]): number =>
  db.run('DELETE FROM work_order_item WHERE order_id = ? AND id NOT IN (SELECT value FROM json_each(?))', [
    orderId,
    JSON.stringify(ids),
  ]);
