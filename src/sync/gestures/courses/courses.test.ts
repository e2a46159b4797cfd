import { afterEach, beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readItem, readItems, removeItem } from '../../../store/orders/work-order-item';
import { queuePayment } from '../../../store/payments/payment-fixtures';
import { queuedGestures, queuedKinds } from '../gesture-fixtures';
import { readSheet, startPrinting } from '../kitchen/kitchen-fixtures';
import { setActiveTicketPrinter } from '../kitchen/ticket-printer';
import { doAddCourse } from './add-course';
import { courseRemovalBlock, doRemoveCourse } from './remove-course';
import { doSendCourse } from './send-course';

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'starter', { sortIndex: 0 });
  addItem(db, 'order', 'second', { type: 'course', name: 'Secondi', unitPriceCents: 0, sortIndex: 1 });
  addItem(db, 'order', 'steak', { name: 'Tagliata', status: 'fired', vatRateBasisPoints: 2200, sortIndex: 2 });
  addItem(db, 'order', 'rare', { name: 'Al sangue', parentId: 'steak', unitPriceCents: 0, status: 'fired' });
  addItem(db, 'order', 'last', { type: 'course', unitPriceCents: 0, sortIndex: 3 });
});
afterEach(() => setActiveTicketPrinter(null));

const idsWhere = (field: 'status' | 'coursePrintedAt', test: (value: string | null) => boolean) =>
  readItems(db, 'order')
    .filter((line) => test(line[field]))
    .map((line) => line.id);

it('starts a course at the end of the order', () => {
  const plain = doAddCourse(db, 'order', null);
  const named = doAddCourse(db, 'order', { productId: 'dolci', name: 'Dolci' });
  expect(readItem(db, plain)).toMatchObject({ type: 'course', name: 'Segue', productId: null, sortIndex: 4 });
  expect(readItem(db, named)).toMatchObject({ name: 'Dolci', sortIndex: 5 });
  expect(queuedGestures(db, 'order')).toEqual([
    { kind: 'addOrderCourse', id: plain, orderId: 'order', locationId: 'trattoria', productId: null },
    { kind: 'addOrderCourse', id: named, orderId: 'order', locationId: 'trattoria', productId: 'dolci' },
  ]);
});

it('calls the dishes of one course', () => {
  const printed = startPrinting(db);
  expect(doSendCourse(db, 'order', 'second')).toEqual({ sheets: 1, notice: null });
  expect(idsWhere('coursePrintedAt', (at) => at !== null)).toEqual(['second', 'steak']);
  expect(printed).toMatchObject([{ kind: 'course', courseName: 'Secondi', terminalId: 'till' }]);
  expect(printed.map(readSheet)).toEqual([['1 Tagliata + Al sangue']]);
  expect(queuedGestures(db, 'order')).toMatchObject([
    { kind: 'sendOrderCourse', courseItemId: 'second', printedByTerminal: true },
  ]);
});

it('calls a course without dishes, but none that was removed', () => {
  const printed = startPrinting(db);
  expect(doSendCourse(db, 'order', 'last')).toEqual({ sheets: 0, notice: null });
  expect(printed).toEqual([]);
  expect(queuedGestures(db, 'order')).toEqual([
    { kind: 'sendOrderCourse', orderId: 'order', locationId: 'trattoria', courseItemId: 'last' },
  ]);
  removeItem(db, 'last');
  expect(() => doSendCourse(db, 'order', 'last')).toThrow('Item last is not a course marker of order order');
});

const SECOND = { orderId: 'order', courseItemId: 'second' };

it('removes a course with its dishes, once', () => {
  doRemoveCourse(db, SECOND);
  expect(idsWhere('status', (status) => status === 'deleted').sort()).toEqual(['rare', 'second', 'steak']);
  expect(queuedGestures(db, 'order')).toEqual([
    { kind: 'removeOrderItem', id: 'steak', locationId: 'trattoria' },
    { kind: 'removeOrderItem', id: 'second', locationId: 'trattoria' },
  ]);
  expect(() => doRemoveCourse(db, SECOND)).toThrow('Item second is not a live course marker of order order');
});

it.each([
  { block: 'paid', arrange: () => payFor('steak') },
  { block: 'orphans_discount', arrange: () => discountAt(2200) },
])('keeps a course whose removal is blocked: $block', ({ block, arrange }) => {
  arrange();
  const before = queuedKinds(db, 'order');
  expect(courseRemovalBlock(db, SECOND)).toBe(block);
  expect(() => doRemoveCourse(db, SECOND)).toThrow(`Course second of order order cannot be removed: ${block}`);
  expect(queuedKinds(db, 'order')).toEqual(before);
});

const payFor = (orderItemId: string) =>
  queuePayment(db, 'payment', { mode: 'items', items: [{ orderItemId, quantity: 1 }] });

const discountAt = (vatRateBasisPoints: number) =>
  addItem(db, 'order', 'discount', { type: 'discount', unitPriceCents: -100, vatRateBasisPoints });
