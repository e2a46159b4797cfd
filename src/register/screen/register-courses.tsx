import { useSyncExternalStore } from 'react';
import { CoursesColumn, type CoursesColumnProps } from '../courses/courses-column';
import { pressCourseEntry, toggleCourse } from './gestures/courses';
import type { RegisterPage } from './register-page';
import { useCourseEntries } from './use-course-entries';

export interface RegisterCoursesProps extends Pick<CoursesColumnProps, 'variant'> {
  page: RegisterPage;
}

/** The courses of the order, for the layouts that show them. */
export function RegisterCourses({ page, variant }: RegisterCoursesProps) {
  const { activeCourseId } = useSyncExternalStore(page.subscribe, page.getState, page.getState);
  const { entries } = useCourseEntries(page);
  return (
    <CoursesColumn
      variant={variant}
      entries={entries}
      activeId={activeCourseId}
      onPressEntry={(entry) => pressCourseEntry(page, entry)}
      onPressMarker={(courseItemId) => toggleCourse(page, courseItemId)}
      onLongPressEntry={(entry) => page.set({ dialog: { kind: 'courseActions', entryKey: entry.key } })}
    />
  );
}
