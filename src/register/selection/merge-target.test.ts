import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { mergeTarget } from './merge-target';

type Lines = Record<string, Partial<WorkOrderItem>>;

const beer = { productId: 'beer', unitPriceCents: 500 };
const wine = { productId: 'wine', unitPriceCents: 500 };
const course = { type: 'course' } as const;
const extra = { parentId: 'a', productId: 'lemon', unitPriceCents: 0 };

function raised(lines: Lines, courseItemId?: string): string | undefined {
  const db = newTillDb();
  addOrder(db, 'order');
  Object.entries(lines).forEach(([id, facts], sortIndex) => addItem(db, 'order', id, { sortIndex, ...facts }));
  return mergeTarget(readItems(db, 'order'), { ...beer, courseItemId }, new Map([['paid', 1]]))?.id;
}

it.each<{ last: string; lines: Lines; raises?: string }>([
  { last: 'the same product', lines: { a: beer }, raises: 'a' },
  {
    last: 'the same, before a line that was removed',
    lines: { a: beer, b: { ...wine, status: 'deleted' } },
    raises: 'a',
  },
  { last: 'another product', lines: { a: beer, b: wine } },
  { last: 'the same with a note', lines: { a: { ...beer, note: 'fredda' } } },
  { last: 'the same with an emptied note', lines: { a: { ...beer, note: '' } }, raises: 'a' },
  { last: 'the same with a modifier', lines: { a: beer, extra } },
  {
    last: 'the same, whose modifier was removed',
    lines: { a: beer, extra: { ...extra, status: 'deleted' } },
    raises: 'a',
  },
  { last: 'the same at another price', lines: { a: { ...beer, unitPriceCents: 400 } } },
  { last: 'the same in the kitchen', lines: { a: { ...beer, status: 'fired' } } },
  { last: 'the same, partly paid', lines: { paid: beer } },
  { last: 'a new course', lines: { a: beer, b: course } },
])('after $last, one more raises $raises', ({ lines, raises }) => {
  expect(raised(lines)).toBe(raises);
});

it.each([
  { courseItemId: 'first', raises: 'a' },
  { courseItemId: 'second', raises: undefined },
  { courseItemId: 'third', raises: undefined },
])('looks only at the last line of the course that is active: $courseItemId', ({ courseItemId, raises }) => {
  expect(raised({ first: course, a: beer, second: course, b: wine, third: course }, courseItemId)).toBe(raises);
});
