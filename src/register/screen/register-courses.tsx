import { useMemo, useState, useSyncExternalStore } from 'react';
import type { CourseEntry } from '../courses/course-entries';
import { CoursesColumn, type CoursesColumnProps } from '../courses/courses-column';
import { pressCourseEntry } from './gestures/courses';
import type { RegisterPage } from './register-page';
import { useCourseEntries } from './use-course-entries';

export interface RegisterCoursesProps extends Pick<CoursesColumnProps, 'variant'> {
  page: RegisterPage;
}

/** The courses of the order, for the layouts that show them. */
export function RegisterCourses({ page, variant }: RegisterCoursesProps) {
  const { activeCourseId } = useSyncExternalStore(page.subscribe, page.getState, page.getState);
  // Most taps change no course, and then none is drawn again.
  const said = JSON.stringify(useCourseEntries(page).entries);
  const entries = useMemo(() => JSON.parse(said) as CourseEntry[], [said]);
  const [gestures] = useState(() => gesturesOf(page));
  return <CoursesColumn variant={variant} entries={entries} activeId={activeCourseId} {...gestures} />;
}

const gesturesOf = (page: RegisterPage): Omit<CoursesColumnProps, 'variant' | 'entries' | 'activeId'> => ({
  onPressEntry: (entry) => pressCourseEntry(page, entry),
  onPressMarker: page.toggleCourse,
  onLongPressEntry: ({ key: entryKey, markers }) => page.ask({ kind: 'courseActions', entryKey, markers }),
});
