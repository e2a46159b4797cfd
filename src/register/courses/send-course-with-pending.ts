import { newKitchenLineCount } from '../../domain/order-lines/order-item';
import type { LocalDb } from '../../store/local-db';
import { readItems } from '../../store/orders/work-order-item';
import { doSendCourse } from '../../sync/gestures/courses/send-course';
import { doSubmitOrder } from '../../sync/gestures/kitchen/submit-order';
import type { SheetPrintResult } from '../../sync/gestures/kitchen/till-sheets';
import { isShownInRegister } from '../../sync/gestures/lines/register-lines';

export interface CourseSendResult extends SheetPrintResult {
  /** The new dishes went out, but the course wasn't called. */
  courseFailure: unknown;
}

/** Calls a course. The kitchen must have seen every dish by then, so the new ones go first. */
export function sendCourseWithPending(db: LocalDb, orderId: string, courseItemId: string): CourseSendResult {
  const hasNewLines = newKitchenLineCount(toKitchenLines(db, orderId)) > 0;
  const submitted = hasNewLines ? doSubmitOrder(db, orderId, { mode: 'print' }) : null;
  try {
    const called = doSendCourse(db, orderId, courseItemId);
    return { ...(submitted?.notice ? submitted : called), courseFailure: null };
  } catch (courseFailure) {
    if (!submitted) throw courseFailure;
    return { ...submitted, courseFailure };
  }
}

const toKitchenLines = (db: LocalDb, orderId: string) =>
  readItems(db, orderId)
    .filter(isShownInRegister)
    .map(({ parentId, type, status }) => ({ parentOrderItemId: parentId, type, status }));
