import { approvalOf, removalIsProtected } from '../../../accounts/authorize/protected-changes';
import { log } from '../../../platform/log';
import { takenOffNotice } from '../../../orders/on-sheet';
import { readCourseMarkers } from '../../../store/catalogue/readers/menus';
import { readItems } from '../../../store/orders/work-order-item';
import { doAddCourse } from '../../../sync/gestures/courses/add-course';
import { courseRemovalItemIds, doRemoveCourse } from '../../../sync/gestures/courses/remove-course';
import { withSigner } from '../../../sync/outbox/queue/enqueue';
import { directCourseMarkerChoice, type CourseEntry } from '../../courses/course-entries';
import type { RegisterPage } from '../register-page';

const GREW_MEANWHILE = 'Intanto in questo segue è arrivato un altro piatto: guardalo, e se va tolto anche lui riprova.';
const NOT_ADDED = 'Non è stato possibile aggiungere il «segue»';

/** The button "Segue". Where there is one kind of course, there is nothing to ask. */
export function pressCourse(page: RegisterPage): void {
  const { db, locationId } = page;
  const orderId = page.orderToFill();
  if (orderId === null || locationId === null) return;
  const only = directCourseMarkerChoice(readCourseMarkers(db, locationId));
  if (!only) return page.ask({ kind: 'course' });
  try {
    doAddCourse(db, orderId, { productId: only.id, name: only.name });
  } catch (error) {
    log.error('cassa: «segue» non aggiunto', error);
    return page.explain('Segue', `${NOT_ADDED}: riprova.`);
  }
  page.changed();
}

/** One more course of a kind; the next dishes join it. */
export function addCourseOfType(page: RegisterPage, { productId, name }: CourseEntry): void {
  const { writeReason } = page;
  if (writeReason) return page.blocked(writeReason);
  const orderId = page.orderToFill();
  if (orderId === null) return;
  const course = productId === null ? null : { productId, name };
  const added = page.attempt(NOT_ADDED, () => doAddCourse(page.db, orderId, course));
  if (added) page.joinCourse(added.result);
}

export function pressCourseEntry(page: RegisterPage, entry: CourseEntry): void {
  if (entry.state === 'missing') addCourseOfType(page, entry);
  else page.toggleCourse(entry.markers.at(-1)!);
}

/** Removes a course with its dishes. */
export async function removeCourse(page: RegisterPage, courseItemId: string): Promise<void> {
  const { db, orderId } = page;
  const asked = courseRemovalItemIds(db, { orderId, courseItemId });
  const sent = readItems(db, orderId).filter(({ id, status }) => asked.includes(id) && removalIsProtected(status));
  const approval = await page.approve(approvalOf('removeFired', sent));
  if (!approval) return;
  // Another till may have put a dish into the course while somebody was looked for: nobody has agreed to lose that one.
  const now = courseRemovalItemIds(db, { orderId: page.orderId, courseItemId });
  if (now.some((id) => !asked.includes(id))) return page.blocked(GREW_MEANWHILE);
  const notice = takenOffNotice(
    db,
    readItems(db, page.orderId).filter(({ id }) => now.includes(id)),
  );
  const removed = page.attempt('Non è stato possibile eliminare il «segue»', () =>
    withSigner(approval.signer, () => doRemoveCourse(db, { orderId: page.orderId, courseItemId })),
  );
  if (removed && notice) page.explain('Segue', notice);
}
