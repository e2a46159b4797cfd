import { collectCourseItemIds, listCourseMarkers, type CourseMarkerSummary } from '../../domain/order-lines/courses';
import { newDishCount } from '../../domain/order-lines/order-item';
import type { WorkOrderItem } from '../../store/orders/work-order-item';
import { isShownInRegister } from '../../sync/gestures/lines/register-lines';
import { toCourseEntryLine, type CourseEntryLine } from './course-entries';

/** A course, with the new dishes outside of it: they go to the kitchen before it is called. */
export type CourseToSend = CourseMarkerSummary & { newOutsideCount: number };

export function withNewOutsideCounts(
  markers: readonly CourseMarkerSummary[],
  lines: readonly CourseEntryLine[],
  newDishes: number,
): CourseToSend[] {
  const newIds = new Set(lines.filter((line) => line.status === 'new').map((line) => line.id));
  return markers.map((marker) => {
    const newInside = collectCourseItemIds(lines, marker.itemId).filter((id) => newIds.has(id)).length;
    return { ...marker, newOutsideCount: Math.max(0, newDishes - newInside) };
  });
}

export function courseMarkersToSend(items: readonly WorkOrderItem[]): CourseToSend[] {
  const lines = items.filter(isShownInRegister).map(toCourseEntryLine);
  return withNewOutsideCounts(listCourseMarkers(lines), lines, newDishCount(lines));
}
