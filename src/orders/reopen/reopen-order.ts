import { DIFFERENCE_NAME, isLive } from '../../domain/order-lines/order-item';
import { POS_CHANNELS } from '../../store/catalogue/kinds';
import { readCourseMarkers } from '../../store/catalogue/readers/menus';
import { readTables } from '../../store/catalogue/readers/places';
import { readProducts } from '../../store/catalogue/readers/products';
import type { LocalDb } from '../../store/local-db';
import { readOpenOrders, readOrder, type WorkOrder } from '../../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { doAddCourse } from '../../sync/gestures/courses/add-course';
import { doAddOrderItem } from '../../sync/gestures/lines/add-item';
import { doSetItemNote } from '../../sync/gestures/lines/notes';
import { doAddFreeItem } from '../../sync/gestures/prices/add-free-item';
import { createOrderFor } from '../create-order-for';
import { isFinishedStatus } from '../summary/finished-order';
import { copyFulfillment } from './copy-fulfillment';
import { productLineGesture } from './product-line-gesture';

/** Where the new order goes: nowhere in the room, back to its table, or to one that somebody has to pick. */
export type ReopenTableChoice = { kind: 'none' } | { kind: 'same'; tableId: string } | { kind: 'pick' };

export function reopenTableChoice(
  db: LocalDb,
  { tableId, locationId }: Pick<WorkOrder, 'locationId' | 'tableId'>,
): ReopenTableChoice {
  if (tableId === null) return { kind: 'none' };
  const isKnown = readTables(db, locationId).some(({ id }) => id === tableId);
  const isTaken = readOpenOrders(db, locationId).some((order) => order.tableId === tableId);
  return isKnown && !isTaken ? { kind: 'same', tableId } : { kind: 'pick' };
}

export interface ReopenOutcome {
  orderId: string;
  /** The dishes that can't be rung up today as they were. */
  skipped: string[];
  /** Whether the guests get it again is for somebody to say. */
  lostDiscount: boolean;
}

/** Makes a new order with the lines of one that is over, at today's prices. The old one stays as it is. */
export const reopenClosedOrder = (db: LocalDb, oldId: string, tableId: string | null): ReopenOutcome =>
  db.transaction(() => {
    const old = readOrder(db, oldId);
    if (!old || !isFinishedStatus(old.status)) {
      throw new Error(`Order ${oldId} is not a closed or canceled order of this till`);
    }
    const { locationId, people, channel, note } = old;
    const lines = readItems(db, oldId).filter((line) => isLive(line) && !isDifference(line));
    const orderId = createOrderFor(db, { locationId, tableId, people, channel, note: note?.trim() ? note : undefined });
    copyFulfillment(db, old, orderId);
    const ringUp = lineCopier(db, old, orderId, lines);
    const skipped = lines.filter((line) => line.parentId === null && !ringUp(line)).map(({ name }) => name);
    return { orderId, skipped, lostDiscount: lines.some(({ type }) => type === 'discount') };
  });

/** It is about what was paid for the old order. */
const isDifference = ({ type, name }: WorkOrderItem) => type === 'free' && name === DIFFERENCE_NAME;

/** Copies one line to the new order; false when it can't be had today. */
function lineCopier(db: LocalDb, old: WorkOrder, orderId: string, lines: readonly WorkOrderItem[]) {
  const { locationId } = old;
  const channel = POS_CHANNELS.find((known) => known === old.channel);
  const products = new Map(readProducts(db, locationId, channel).map((product) => [product.id, product]));
  const markers = readCourseMarkers(db, locationId);

  const copy: Partial<Record<WorkOrderItem['type'], (line: WorkOrderItem) => boolean>> = {
    course: ({ productId }) => {
      const marker = markers.find(({ id }) => id === productId);
      doAddCourse(db, orderId, marker ? { productId: marker.id, name: marker.name } : null);
      return true;
    },
    free: ({ name, unitPriceCents, vatRateBasisPoints, quantity, note }) => {
      doAddFreeItem(db, { orderId, name, unitPriceCents, vatRateBasisPoints, quantity, note });
      return true;
    },
    standard: (line) => {
      const product = products.get(line.productId ?? '');
      const gesture = product ? productLineGesture(orderId, line, lines, product) : null;
      if (!gesture) return false;
      const itemId = doAddOrderItem(db, gesture);
      if (line.note?.trim()) doSetItemNote(db, itemId, line.note);
      return true;
    },
  };
  // Covers and the delivery fee come with the new order; discounts and gift cards were for the old one.
  return (line: WorkOrderItem) => line.quantity <= 0 || (copy[line.type]?.(line) ?? true);
}
