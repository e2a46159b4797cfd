import { expect, test } from 'vitest';
import {
  collectCourseItemIds,
  courseInsertionIndex,
  courseMarkersOnSheet,
  courseOf,
  courseRemovalIds,
  coursesOfType,
  listCourseMarkers,
  sequenceWithLineInCourse,
} from './courses';
import type { OrderItemView } from './order-item';

type Line = Omit<OrderItemView, 'unitPriceCents' | 'quantity' | 'vatRate'>;

const line = (id: string, sortOrder: number, fields: Partial<Line> = {}): Line => ({
  id,
  parentOrderItemId: null,
  type: 'standard',
  status: 'new',
  sortOrder,
  productId: null,
  name: id,
  coursePrintedAt: null,
  ...fields,
});

// Listed out of order: the sort order alone says which course a line is in.
const ORDER = [
  line('E', 7),
  line('M3', 6, { type: 'course', productId: 'desserts', coursePrintedAt: '2026-05-01T19:30:00.000Z' }),
  line('A', 0),
  line('M1', 1, { type: 'course' }),
  line('B', 2),
  line('extra', 9, { parentOrderItemId: 'B' }),
  line('C', 3, { type: 'cover' }),
  line('M2', 4, { type: 'course', status: 'deleted' }),
  line('D', 5, { type: 'free' }),
];

test('a course reaches to the next live marker', () => {
  expect(collectCourseItemIds(ORDER, 'M1')).toEqual(['B', 'D']);
  expect(courseRemovalIds(ORDER, 'M1')).toEqual(['B', 'D', 'M1']);
  for (const noMarker of ['M2', 'B', 'unknown']) expect(courseRemovalIds(ORDER, noMarker)).toEqual([]);
  expect(Object.fromEntries(courseOf(ORDER))).toEqual({
    A: null,
    M1: 'M1',
    B: 'M1',
    extra: 'M1',
    C: 'M1',
    M2: 'M1',
    D: 'M1',
    M3: 'M3',
    E: 'M3',
  });
});

test('the list of courses', () => {
  expect(listCourseMarkers(ORDER)).toEqual([
    { itemId: 'M1', name: 'M1', itemCount: 2, printedAt: null },
    { itemId: 'M3', name: 'M3', itemCount: 1, printedAt: '2026-05-01T19:30:00.000Z' },
  ]);
  expect(coursesOfType(ORDER, null)).toEqual(['M1']);
  expect(coursesOfType(ORDER, 'desserts')).toEqual(['M3']);
});

test('a line goes last in its course', () => {
  const withNew = [...ORDER, line('X', 8)];
  expect(courseInsertionIndex(ORDER, 'M1')).toBe(6);
  expect(sequenceWithLineInCourse(withNew, 'X', 'M1')).toEqual(['A', 'M1', 'B', 'C', 'M2', 'D', 'X', 'M3', 'E']);
  expect(sequenceWithLineInCourse(withNew, 'X', 'M3')).toBeNull();
  expect(sequenceWithLineInCourse(withNew, 'X', 'M2')).toBeNull();
});

test('a kitchen sheet shows the courses of its dishes only', () => {
  expect(courseMarkersOnSheet(ORDER, new Set(['B', 'E']))).toEqual(new Set(['M1', 'M3']));
  expect(courseMarkersOnSheet(ORDER, new Set(['A', 'C', 'extra']))).toEqual(new Set());
});
