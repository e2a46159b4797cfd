import { useMemo } from 'react';
import { readCourseMarkers } from '../../store/catalogue/readers/menus';
import { buildCourseEntries, toCourseEntryLine } from '../courses/course-entries';
import type { RegisterPage } from './register-page';

/** The kinds of course on the register, with the lines and the catalogue that they come from. */
export function useCourseEntries({ db, locationId, state }: RegisterPage) {
  const { snapshot, activeCourseId } = state;
  const configured = locationId === null ? NONE : readCourseMarkers(db, locationId);
  return useMemo(() => {
    const lines = snapshot.items.map(toCourseEntryLine);
    const { entries } = buildCourseEntries({ configured, lines, activeId: activeCourseId });
    return { configured, lines, entries };
  }, [configured, snapshot.items, activeCourseId]);
}

const NONE: ReturnType<typeof readCourseMarkers> = [];
