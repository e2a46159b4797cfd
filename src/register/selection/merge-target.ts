import { courseOf } from '../../domain/order-lines/courses';
import { isLive } from '../../domain/order-lines/order-item';
import type { WorkOrderItem } from '../../store/orders/work-order-item';
import { courseLinesOf } from '../../sync/gestures/lines/line-places';

export interface ProductTap {
  productId: string;
  unitPriceCents: number;
  /** The marker of the course that the tap adds to. */
  courseItemId?: string;
}

/**
 * The line that one more of the product raises, in place of a new one. Only the last line does: what the operator has
 * just added has to stand where they look.
 */
export function mergeTarget(
  lines: readonly WorkOrderItem[],
  { productId, unitPriceCents, courseItemId }: ProductTap,
  paidQuantities: ReadonlyMap<string, number>,
): WorkOrderItem | null {
  const isInCourse = courseItemId === undefined ? () => true : courseTest(lines, courseItemId);
  const last = lines.findLast((line) => line.parentId === null && isLive(line) && isInCourse(line));
  const takesOneMore =
    last?.type === 'standard' &&
    last.productId === productId &&
    last.status === 'new' &&
    last.unitPriceCents === unitPriceCents &&
    !last.note &&
    !paidQuantities.get(last.id) &&
    !lines.some((line) => line.parentId === last.id && isLive(line));
  return takesOneMore ? last : null;
}

function courseTest(lines: readonly WorkOrderItem[], courseItemId: string) {
  const courses = courseOf(courseLinesOf(lines));
  return (line: WorkOrderItem) => courses.get(line.id) === courseItemId;
}
