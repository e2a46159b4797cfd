import { CourseActionsDialog } from '../../courses/course-actions-dialog';
import { useCourseActionsTarget } from '../../courses/use-course-actions-target';
import { addCourseOfType, removeCourse } from '../gestures/courses';
import { callCourse } from '../gestures/send-to-kitchen';
import type { RegisterPage } from '../register-page';
import { useCourseEntries } from '../use-course-entries';

export interface CourseActionsProps {
  page: RegisterPage;
  entryKey: string | null;
}

/** What can be done about one kind of course. */
export function CourseActions({ page, entryKey }: CourseActionsProps) {
  const { db, closeDialog } = page;
  const { orderId } = page.state.snapshot;
  const actions = useCourseActionsTarget({ db, orderId, entryKey, ...useCourseEntries(page) });
  return (
    <CourseActionsDialog
      target={actions?.target ?? null}
      writeReason={page.writeReason}
      onDismiss={closeDialog}
      onAddAnother={() => addCourseOfType(page, actions!.entry)}
      onSendLast={() => callCourse(page, actions!.lastMarkerId)}
      onRemoveLast={() => void removeCourse(page, actions!.lastMarkerId)}
    />
  );
}
