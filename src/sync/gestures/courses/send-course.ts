import { collectCourseItemIds } from '../../../domain/order-lines/courses';
import { isLive } from '../../../domain/order-lines/order-item';
import type { LocalDb } from '../../../store/local-db';
import { readItems, upsertItem } from '../../../store/orders/work-order-item';
import { sendOrderCourseCommand } from '../../outbox/commands/order-commands';
import { changeOrder, rewriteOrder, type ForwardedGesture } from '../gesture';
import { buildTillItemIdsPayload, tillCourseDedupKey } from '../kitchen/order-ticket';
import { handheldNoticeFor, NO_SHEETS, printTillSheets, type SheetPrintResult } from '../kitchen/till-sheets';
import { courseLinesOf } from '../lines/line-places';

/** Tells the kitchen to start a course, as often as somebody calls it. */
export function doSendCourse(
  db: LocalDb,
  orderId: string,
  courseItemId: string,
  forwarded?: ForwardedGesture,
): SheetPrintResult {
  return changeOrder(db, orderId, forwarded, (order, on, queue) => {
    const allItems = readItems(db, orderId);
    const marker = allItems.find((line) => line.id === courseItemId && line.type === 'course' && isLive(line));
    if (!marker) throw new Error(`Item ${courseItemId} is not a course marker of order ${orderId}`);
    const itemIds = collectCourseItemIds(courseLinesOf(allItems), courseItemId);
    const printedAt = on.occurredAt;
    const dedupKey = tillCourseDedupKey(orderId, courseItemId, printedAt);
    const sheet = { order, allItems, itemIds, printedAt, kind: 'course', courseName: marker.name, dedupKey } as const;
    const { sheets, notice } =
      itemIds.length > 0
        ? printTillSheets(db, order, forwarded, (context) => [buildTillItemIdsPayload({ ...sheet, context })])
        : NO_SHEETS;

    const called = new Set([...itemIds, courseItemId]);
    for (const line of allItems) if (called.has(line.id)) upsertItem(db, { ...line, coursePrintedAt: printedAt });
    rewriteOrder(db, order, on);
    const printedByTerminal = sheets > 0 || undefined;
    queue(sendOrderCourseCommand({ ...on, courseItemId, printedByTerminal }));
    return { sheets, notice: notice ?? handheldNoticeFor(db) };
  });
}
