import {
  collectCourseItemIds,
  coursesOfType,
  listCourseMarkers,
  type CourseLine,
} from '../../domain/order-lines/courses';
import type { OrderItemView } from '../../domain/order-lines/order-item';
import type { CatalogCourseMarker } from '../../store/catalogue/records';
import type { WorkOrderItem } from '../../store/orders/work-order-item';

export const PLAIN_COURSE_NAME = 'Segue';

/** A line as the courses of an order are read from it. */
export type CourseEntryLine = CourseLine & Pick<OrderItemView, 'name' | 'coursePrintedAt' | 'productId'>;

export const toCourseEntryLine = (line: WorkOrderItem): CourseEntryLine => ({
  id: line.id,
  parentOrderItemId: line.parentId,
  type: line.type,
  status: line.status,
  sortOrder: line.sortIndex,
  name: line.name,
  coursePrintedAt: line.coursePrintedAt,
  productId: line.productId,
});

/** Markers that were made elsewhere may have no name. */
export const courseName = (name: string): string => (name.trim() ? name : PLAIN_COURSE_NAME);

/** Of several with one name each has a number too, the same as in the column of courses. */
export function numberedCourseNames(markers: readonly { name: string }[]): string[] {
  const names = markers.map(({ name }) => courseName(name));
  const countOf = (name: string, among = names) => among.filter((other) => other === name).length;
  return names.map((name, index) =>
    countOf(name) === 1 ? name : `${name} ${countOf(name, names.slice(0, index + 1))}`,
  );
}

interface CourseType {
  key: string;
  /** Null for the plain course. */
  productId: string | null;
  name: string;
}

/** A kind of course on the register, with what the order has of it. */
export type CourseEntry = CourseType &
  (
    | { state: 'missing' }
    | {
        state: 'present';
        /** In the order's sequence. */
        markers: readonly string[];
        /** The dishes of all of them. */
        count: number;
        /** Every one was called. */
        sent: boolean;
      }
  );
export type PresentCourseEntry = Extract<CourseEntry, { state: 'present' }>;

const courseType = (productId: string | null, name: string): CourseType => ({
  key: `type:${productId ?? ''}`,
  productId,
  name,
});

interface CourseEntriesInput {
  configured: readonly CatalogCourseMarker[];
  lines: readonly CourseEntryLine[];
  /** The course that new lines join. */
  activeId: string | null;
}

/**
 * The kinds that the location offers, then those that only the order still has. The active course stays for as long as
 * its marker does.
 */
export function buildCourseEntries({ configured, lines, activeId }: CourseEntriesInput): {
  entries: CourseEntry[];
  activeId: string | null;
} {
  const types = new Map<string | null, CourseType>();
  for (const { id, name } of configured) types.set(id, courseType(id, name));
  if (configured.length === 0) types.set(null, courseType(null, PLAIN_COURSE_NAME));

  const markers = new Map(listCourseMarkers(lines).map((marker) => [marker.itemId, marker]));
  const productIds = new Map(lines.map((line) => [line.id, line.productId]));
  for (const { itemId, name } of markers.values()) {
    const productId = productIds.get(itemId)!;
    if (!types.has(productId)) types.set(productId, courseType(productId, courseName(name)));
  }
  const entries = [...types.values()].map((type): CourseEntry => {
    const own = coursesOfType(lines, type.productId).map((id) => markers.get(id)!);
    if (own.length === 0) return { ...type, state: 'missing' };
    return {
      ...type,
      state: 'present',
      markers: own.map(({ itemId }) => itemId),
      count: own.reduce((dishes, { itemCount }) => dishes + itemCount, 0),
      sent: own.every(({ printedAt }) => printedAt !== null),
    };
  });
  return { entries, activeId: activeId !== null && markers.has(activeId) ? activeId : null };
}

/** With one kind of course there is nothing to ask. */
export const directCourseMarkerChoice = (configured: readonly CatalogCourseMarker[]): CatalogCourseMarker | undefined =>
  configured.length === 1 ? configured[0] : undefined;

/** The dishes of a course, and how many of them the kitchen has. */
export function courseDishes(lines: readonly CourseLine[], markerId: string): { count: number; fired: number } {
  const dishes = new Set(collectCourseItemIds(lines, markerId));
  const fired = lines.filter((line) => dishes.has(line.id) && line.status !== 'new').length;
  return { count: dishes.size, fired };
}
