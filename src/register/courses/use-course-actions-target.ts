import { useMemo } from 'react';
import type { CatalogCourseMarker } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import { courseRemovalBlock, type CourseRemovalBlock } from '../../sync/gestures/courses/remove-course';
import { courseDishes, type CourseEntry, type CourseEntryLine, type PresentCourseEntry } from './course-entries';

/** A kind of course, and what can be done about the last one of it. */
export interface CourseActionsTarget {
  name: string;
  courseCount: number;
  dishCount: number;
  firedCount: number;
  removalBlock: CourseRemovalBlock | null;
  /** Why there can't be another one. */
  addReason?: string;
}

interface CourseActionsInput {
  db: LocalDb;
  orderId: string;
  entries: readonly CourseEntry[];
  lines: readonly CourseEntryLine[];
  configured: readonly CatalogCourseMarker[];
  /** The entry whose actions were asked for. */
  entryKey: string | null;
}

export interface CourseActions {
  entry: PresentCourseEntry;
  lastMarkerId: string;
  target: CourseActionsTarget;
}

const NO_LONGER_OFFERED = 'Questo segue non è più fra quelli della sede: non se ne aggiungono altri.';

/** Null as soon as the order has no course of the kind. */
export function useCourseActionsTarget(input: CourseActionsInput): CourseActions | null {
  const { db, orderId, entries, lines, configured, entryKey } = input;
  return useMemo(() => {
    const entry = entries.find(({ key }) => key === entryKey);
    if (entry?.state !== 'present') return null;
    const { name, productId, markers } = entry;
    const lastMarkerId = markers.at(-1)!;
    const { count, fired } = courseDishes(lines, lastMarkerId);
    const isOffered = productId === null || configured.some(({ id }) => id === productId);
    const target = {
      name,
      courseCount: markers.length,
      dishCount: count,
      firedCount: fired,
      removalBlock: courseRemovalBlock(db, { orderId, courseItemId: lastMarkerId }),
      addReason: isOffered ? undefined : NO_LONGER_OFFERED,
    };
    return { entry, lastMarkerId, target };
  }, [db, orderId, entries, lines, configured, entryKey]);
}
