import { readItems } from '../../../store/orders/work-order-item';
import { doSubmitOrder, type SubmitOptions } from '../../../sync/gestures/kitchen/submit-order';
import { ruleText } from '../../../sync/refusals/rule-text';
import { courseDishes, toCourseEntryLine } from '../../courses/course-entries';
import { sendCourseWithPending } from '../../courses/send-course-with-pending';
import { registerExitAfterSend } from '../../kitchen-send/exit-target';
import type { RegisterPage } from '../register-page';

/** Sends the new lines, and leaves the register unless something about it has to be read. */
export function submitOrder(page: RegisterPage, choice: SubmitOptions): boolean {
  if (!page.mayWrite()) return false;
  const sent = page.attempt('Non è stato possibile richiedere l’invio', () =>
    doSubmitOrder(page.db, page.orderId, choice),
  );
  if (sent) leaveUnless(page, sent.result.notice);
  return sent !== null;
}

/** Calls a course, after sending whatever the kitchen hasn't seen. */
export function callCourse(page: RegisterPage, courseItemId: string): void {
  if (!page.mayWrite()) return;
  const lines = readItems(page.db, page.orderId).map(toCourseEntryLine);
  // It would stand there as called, and the kitchen would never hear of the dishes that come into it.
  if (courseDishes(lines, courseItemId).count === 0) return page.blocked(ruleText('course_has_no_items'));
  const sent = page.attempt('Non è stato possibile richiedere l’annuncio', () =>
    sendCourseWithPending(page.db, page.orderId, courseItemId),
  );
  if (!sent) return;
  const { notice, courseFailure } = sent.result;
  if (courseFailure) {
    const failure = 'I piatti nuovi sono partiti, ma il «vai con» no: riprova ad annunciare il segue.';
    return page.failed(failure, courseFailure);
  }
  leaveUnless(page, notice);
}

function leaveUnless(page: RegisterPage, notice: string | null): void {
  // At the counter the order stays in front, and a line on its sheet would change along with the next.
  page.selection.clear();
  if (notice !== null) return page.blocked(notice);
  const { order } = page.state.snapshot;
  const target = order && registerExitAfterSend(order);
  if (target) page.leave(target);
}
