import { sequenceWithLineInCourse, type CourseLine } from '../../../domain/order-lines/courses';
import { sortOrderChanges } from '../../../domain/order-lines/line-order';
import type { LocalDb } from '../../../store/local-db';
import { upsertItem, type WorkOrderItem } from '../../../store/orders/work-order-item';

export const courseLinesOf = (lines: readonly WorkOrderItem[]): CourseLine[] =>
  lines.map(({ id, parentId, type, status, sortIndex }) => ({
    id,
    parentOrderItemId: parentId,
    type,
    status,
    sortOrder: sortIndex,
  }));

/** Behind every line that ever was in the order, as `readItems` lists them: a deleted one keeps its place. */
export const nextSortIndex = (lines: readonly WorkOrderItem[]) =>
  (lines.findLast((line) => line.parentId === null)?.sortIndex ?? -1) + 1;

/** Puts the top-level lines in this order, writing only those that move. */
export function arrangeLines(db: LocalDb, lines: readonly WorkOrderItem[], sequence: readonly string[]): void {
  const byId = new Map(lines.map((line) => [line.id, line]));
  for (const { id, sortOrder } of sortOrderChanges(courseLinesOf(lines), sequence)) {
    upsertItem(db, { ...byId.get(id)!, sortIndex: sortOrder });
  }
}

/** Moves a line from the end of the order to the end of its course. */
export function placeInCourse(
  db: LocalDb,
  lines: readonly WorkOrderItem[],
  lineId: string,
  courseItemId: string,
): void {
  const sequence = sequenceWithLineInCourse(courseLinesOf(lines), lineId, courseItemId);
  if (sequence !== null) arrangeLines(db, lines, sequence);
}
