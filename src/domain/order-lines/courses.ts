import { topLevelSequence } from './line-order';
import { isCookable, isLive, isTopLevel, type OrderItemView } from './order-item';

export type CourseLine = Pick<OrderItemView, 'id' | 'parentOrderItemId' | 'type' | 'status' | 'sortOrder'>;

export interface CourseMarkerSummary {
  itemId: string;
  name: string;
  itemCount: number;
  printedAt: string | null;
}

interface Course<Line> {
  marker: Line;
  dishIds: string[];
}

const isLiveMarker = (line: CourseLine) => line.type === 'course' && isLive(line);

const isLiveDish = (line: CourseLine) => isCookable(line.type) && isLive(line);

/** A course takes the dishes that follow its marker, up to the next marker. */
function coursesInSequence<Line extends CourseLine>(lines: readonly Line[]): Course<Line>[] {
  const courses: Course<Line>[] = [];
  for (const line of topLevelSequence(lines)) {
    if (isLiveMarker(line)) courses.push({ marker: line, dishIds: [] });
    else if (isLiveDish(line)) courses.at(-1)?.dishIds.push(line.id);
  }
  return courses;
}

const findCourse = (lines: readonly CourseLine[], markerId: string) =>
  coursesInSequence(lines).find((course) => course.marker.id === markerId);

export const collectCourseItemIds = (lines: readonly CourseLine[], markerId: string) =>
  findCourse(lines, markerId)?.dishIds ?? [];

/** What goes when the course is removed: its dishes, then the marker. */
export function courseRemovalIds(lines: readonly CourseLine[], markerId: string): string[] {
  const course = findCourse(lines, markerId);
  return course ? [...course.dishIds, markerId] : [];
}

export const listCourseMarkers = (
  lines: readonly (CourseLine & Pick<OrderItemView, 'name' | 'coursePrintedAt'>)[],
): CourseMarkerSummary[] =>
  coursesInSequence(lines).map(({ marker, dishIds }) => ({
    itemId: marker.id,
    name: marker.name,
    itemCount: dishIds.length,
    printedAt: marker.coursePrintedAt,
  }));

/** The markers made from a course product; null stands for the default course. */
export const coursesOfType = (
  lines: readonly (CourseLine & Pick<OrderItemView, 'productId'>)[],
  courseProductId: string | null,
) =>
  coursesInSequence(lines)
    .filter(({ marker }) => marker.productId === courseProductId)
    .map(({ marker }) => marker.id);

/** The marker that each line of the order stands under, modifiers with their dish. */
export function courseOf(lines: readonly CourseLine[]): Map<string, string | null> {
  const courses = new Map<string, string | null>();
  let current: string | null = null;
  for (const line of topLevelSequence(lines)) {
    if (isLiveMarker(line)) current = line.id;
    courses.set(line.id, current);
  }
  for (const line of lines) {
    if (line.parentOrderItemId !== null) courses.set(line.id, courses.get(line.parentOrderItemId) ?? null);
  }
  return courses;
}

/** Where the next course begins, or null when this one is the last. */
export function courseInsertionIndex(lines: readonly CourseLine[], markerId: string): number | null {
  const sequence = topLevelSequence(lines);
  const marker = sequence.findIndex((line) => line.id === markerId && isLiveMarker(line));
  const next = marker < 0 ? -1 : sequence.findIndex((line, place) => place > marker && isLiveMarker(line));
  return next < 0 ? null : next;
}

/** Puts a line last in the course. Null when nothing has to move: a line at the end is in the last course already. */
export function sequenceWithLineInCourse(
  lines: readonly CourseLine[],
  lineId: string,
  markerId: string,
): string[] | null {
  const others = lines.filter((line) => line.id !== lineId);
  const index = courseInsertionIndex(others, markerId);
  if (index === null) return null;
  const sequence = topLevelSequence(others).map((line) => line.id);
  sequence.splice(index, 0, lineId);
  return sequence;
}

/** The markers to print on a kitchen sheet, so that the kitchen sees where each course begins. */
export function courseMarkersOnSheet(lines: readonly CourseLine[], sheetIds: ReadonlySet<string>): Set<string> {
  const courses = courseOf(lines);
  const markers = new Set<string>();
  for (const line of lines) {
    const marker = isTopLevel(line) && isLiveDish(line) && sheetIds.has(line.id) ? courses.get(line.id) : null;
    if (marker != null) markers.add(marker);
  }
  return markers;
}
