import type { LocalDb } from '../../../store/local-db';
import { readItems, upsertItem } from '../../../store/orders/work-order-item';
import { addOrderCourseCommand } from '../../outbox/commands/order-commands';
import { changeOrder, newEntityId, rewriteOrder, type ForwardedGesture } from '../gesture';
import { nextSortIndex } from '../lines/line-places';
import { newLine } from '../lines/new-line';

/** A course of the location's catalogue. */
export interface CourseProduct {
  productId: string;
  name: string;
}

/** Starts a course at the end of the order: the dishes added from now on belong to it. */
export function doAddCourse(
  db: LocalDb,
  orderId: string,
  course: CourseProduct | null,
  forwarded?: ForwardedGesture,
): string {
  const courseItemId = newEntityId(forwarded);
  const { productId, name } = course ?? { productId: null, name: 'Segue' };
  return changeOrder(db, orderId, forwarded, (order, on, queue) => {
    const marker = newLine({
      id: courseItemId,
      orderId,
      type: 'course',
      productId,
      name,
      unitPriceCents: 0,
      quantity: 1,
      vatRateBasisPoints: 0,
      sortIndex: nextSortIndex(readItems(db, orderId)),
    });
    upsertItem(db, marker);
    rewriteOrder(db, order, on);
    queue(addOrderCourseCommand({ ...on, courseItemId, productId }));
    return courseItemId;
  });
}
