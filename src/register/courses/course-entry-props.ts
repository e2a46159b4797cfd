import type { CourseEntry, PresentCourseEntry } from './course-entries';

export interface CourseEntryProps {
  entry: CourseEntry;
  /** The marker of the course that new lines join. */
  activeId: string | null;
  onPressEntry(entry: CourseEntry): void;
  onPressMarker(courseItemId: string): void;
  onLongPressEntry(entry: PresentCourseEntry): void;
}
