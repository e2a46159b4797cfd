import { expect, it } from 'vitest';
import { buildCourseEntries, courseDishes, type CourseEntryLine } from './course-entries';

const line = (id: string, given: Partial<CourseEntryLine> = {}): CourseEntryLine => ({
  id,
  parentOrderItemId: null,
  type: 'standard',
  status: 'new',
  name: '',
  sortOrder: 0,
  coursePrintedAt: null,
  productId: null,
  ...given,
});
const sequence = (...lines: CourseEntryLine[]) => lines.map((one, sortOrder) => ({ ...one, sortOrder }));
const marker = (id: string, productId: string | null, given: Partial<CourseEntryLine> = {}) =>
  line(id, { type: 'course', productId, ...given });

const CALLED = { coursePrintedAt: '2026-03-01T19:00:00Z' };
const LINES = sequence(
  marker('first', 'mains', CALLED),
  line('steak', { status: 'fired' }),
  line('fish'),
  marker('second', 'mains'),
  line('gone', { status: 'deleted' }),
  marker('plain', null, CALLED),
  line('cake'),
  marker('old', 'cheese', { name: 'Formaggi' }),
  marker('removed', 'sweets', { status: 'deleted' }),
);
const CONFIGURED = [
  { id: 'mains', name: 'Secondi', position: 0 },
  { id: 'sweets', name: 'Dolci', position: 1 },
];

it('lists what the location offers, then what only the order has', () => {
  const { entries } = buildCourseEntries({ configured: CONFIGURED, lines: LINES, activeId: null });
  expect(entries).toEqual([
    {
      key: 'type:mains',
      productId: 'mains',
      name: 'Secondi',
      state: 'present',
      markers: ['first', 'second'],
      count: 2,
      sent: false,
    },
    { key: 'type:sweets', productId: 'sweets', name: 'Dolci', state: 'missing' },
    { key: 'type:', productId: null, name: 'Segue', state: 'present', markers: ['plain'], count: 1, sent: true },
    {
      key: 'type:cheese',
      productId: 'cheese',
      name: 'Formaggi',
      state: 'present',
      markers: ['old'],
      count: 0,
      sent: false,
    },
  ]);
  expect(courseDishes(LINES, 'first')).toEqual({ count: 2, fired: 1 });
});

it('offers the plain course where there is no other', () => {
  const { entries } = buildCourseEntries({ configured: [], lines: [], activeId: null });
  expect(entries).toEqual([{ key: 'type:', productId: null, name: 'Segue', state: 'missing' }]);
});

it.each([
  ['second', 'second'],
  ['removed', null],
  ['steak', null],
])('of the active course %s it keeps %s', (activeId, kept) => {
  expect(buildCourseEntries({ configured: CONFIGURED, lines: LINES, activeId }).activeId).toBe(kept);
});
