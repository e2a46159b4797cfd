import type { SubmitOptions } from '../../../sync/gestures/kitchen/submit-order';
import { doSubmitOrder } from '../../../sync/gestures/kitchen/submit-order';
import { sendCourseWithPending, type CourseSendResult } from '../../courses/send-course-with-pending';
import { registerExitAfterSend } from '../../kitchen-send/exit-target';
import type { RegisterPage } from '../register-page';

/** Sends the new lines, and leaves the register unless something about it has to be read. */
export function submitOrder(page: RegisterPage, choice: SubmitOptions): boolean {
  if (!page.mayWrite()) return false;
  let notice: string | null = null;
  const sent = page.attempt("Non è stato possibile richiedere l'invio: l'ordine non accetta più modifiche.", () => {
    ({ notice } = doSubmitOrder(page.db, page.orderId, choice));
  });
  if (sent) leaveUnless(page, notice);
  return sent;
}

/** Calls a course, after sending whatever the kitchen hasn't seen. */
export function callCourse(page: RegisterPage, courseItemId: string): void {
  if (!page.mayWrite()) return;
  let result: CourseSendResult | null = null;
  const sent = page.attempt('Non è stato possibile richiedere l’annuncio: riprova.', () => {
    result = sendCourseWithPending(page.db, page.orderId, courseItemId);
  });
  if (!sent || !result) return;
  const { notice, courseFailure } = result as CourseSendResult;
  if (courseFailure) {
    const failure = 'I piatti nuovi sono partiti, ma il «vai con» no: riprova ad annunciare il segue.';
    return page.failed(failure, courseFailure);
  }
  leaveUnless(page, notice);
}

function leaveUnless(page: RegisterPage, notice: string | null): void {
  if (notice !== null) return page.blocked(notice);
  const { order } = page.state.snapshot;
  const target = order && registerExitAfterSend(order);
  if (target) page.leave(target);
}
