import { courseRemovalIds } from '../../../domain/order-lines/courses';
import type { LocalDb } from '../../../store/local-db';
import { readItems, removeItem } from '../../../store/orders/work-order-item';
import { paidRuleOf } from '../../../store/payments/paid-lines';
import { removeOrderItemCommand } from '../../outbox/commands/order-commands';
import { changeOrder } from '../gesture';
import { orphanedDiscountRates } from '../lines/discount-guard';
import { courseLinesOf } from '../lines/line-places';

export interface CourseOfOrder {
  orderId: string;
  courseItemId: string;
}

/** Why a course has to stay: somebody has paid for a dish of it, or a discount needs its dishes. */
export type CourseRemovalBlock = 'paid' | 'orphans_discount';

interface CourseRemovalPlan {
  /** The dishes and then the marker; none when the course is gone already. */
  itemIds: string[];
  block: CourseRemovalBlock | null;
}

export const courseRemovalItemIds = (db: LocalDb, course: CourseOfOrder) => courseRemovalPlan(db, course).itemIds;

export const courseRemovalBlock = (db: LocalDb, course: CourseOfOrder) => courseRemovalPlan(db, course).block;

/** Removes a course with its dishes. */
export function doRemoveCourse(db: LocalDb, course: CourseOfOrder): void {
  const { orderId, courseItemId } = course;
  changeOrder(db, orderId, undefined, (_order, on, queue) => {
    const { itemIds, block } = courseRemovalPlan(db, course);
    if (itemIds.length === 0) throw new Error(`Item ${courseItemId} is not a live course marker of order ${orderId}`);
    if (block !== null) throw new Error(`Course ${courseItemId} of order ${orderId} cannot be removed: ${block}`);
    for (const itemId of itemIds) {
      removeItem(db, itemId);
      queue(removeOrderItemCommand({ ...on, itemId }));
    }
  });
}

function courseRemovalPlan(db: LocalDb, { orderId, courseItemId }: CourseOfOrder): CourseRemovalPlan {
  const lines = readItems(db, orderId);
  const itemIds = courseRemovalIds(courseLinesOf(lines), courseItemId);
  if (itemIds.some((id) => paidRuleOf(db, { id, orderId }) !== null)) return { itemIds, block: 'paid' };
  const left = lines.filter((line) => !itemIds.includes(line.parentId ?? line.id));
  return { itemIds, block: orphanedDiscountRates(lines, left) === null ? null : 'orphans_discount' };
}
