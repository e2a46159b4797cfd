import { afterEach, beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readItems } from '../../store/orders/work-order-item';
import { queuedKinds } from '../../sync/gestures/gesture-fixtures';
import { readSheet, startPrinting } from '../../sync/gestures/kitchen/kitchen-fixtures';
import { setActiveTicketPrinter } from '../../sync/gestures/kitchen/ticket-printer';
import { courseMarkersToSend } from './course-markers-to-send';
import { sendCourseWithPending } from './send-course-with-pending';
import { courseRowDetail, sendButtons } from './send-texts';

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'guests', { type: 'cover', quantity: 0 });
  addItem(db, 'order', 'soup', { name: 'Zuppa', sortIndex: 1 });
  addItem(db, 'order', 'wine', { name: 'Barbera', sortIndex: 2 });
  addItem(db, 'order', 'mains', { type: 'course', name: 'Secondi', sortIndex: 3 });
  addItem(db, 'order', 'steak', { name: 'Tagliata', sortIndex: 4 });
});
afterEach(() => setActiveTicketPrinter(null));

it('shows the kitchen every new dish before it calls a course', () => {
  const printed = startPrinting(db);
  expect(sendCourseWithPending(db, 'order', 'mains')).toEqual({ sheets: 1, notice: null, courseFailure: null });
  expect(printed.map(readSheet)).toEqual([['1 Zuppa', '1 Barbera', '[Secondi]', '1 Tagliata'], ['1 Tagliata']]);
  expect(queuedKinds(db, 'order')).toEqual(['submitOrder', 'sendOrderCourse']);

  sendCourseWithPending(db, 'order', 'mains');
  expect(queuedKinds(db, 'order')).toEqual(['submitOrder', 'sendOrderCourse', 'sendOrderCourse']);
});

it('tells of a course that was not called after the new dishes left', () => {
  expect(sendCourseWithPending(db, 'order', 'steak')).toMatchObject({ courseFailure: expect.any(Error) });
  expect(queuedKinds(db, 'order')).toEqual(['submitOrder']);
  expect(() => sendCourseWithPending(db, 'order', 'steak')).toThrow('Item steak is not a course marker');
});

it('counts the new dishes that go before a course, and no covers', () => {
  addItem(db, 'order', 'guests', { type: 'cover', quantity: 2 });
  expect(courseMarkersToSend(readItems(db, 'order'))).toEqual([
    { itemId: 'mains', name: 'Secondi', itemCount: 1, printedAt: null, newOutsideCount: 2 },
  ]);
});

it.each([
  [0, 3, null, 'Nessun piatto dopo questo segue'],
  [1, 1, '2026-03-01T19:00:00Z', '1 piatto · già mandato · prima manda l’altro piatto nuovo'],
  [4, 2, null, '4 piatti · in attesa · prima manda gli altri 2 piatti nuovi'],
  [2, 0, null, '2 piatti · in attesa'],
])('a course with %i dishes and %i new ones outside reads "%4$s"', (dishCount, newOutside, printedAt, text) => {
  expect(courseRowDetail(dishCount, newOutside, printedAt)).toBe(text);
});

it.each([
  { newLines: 0, fired: 2, on: ['reprint'] },
  { newLines: 1, fired: 0, on: ['noprint', 'print'] },
  { newLines: 3, fired: 1, on: ['reprint', 'noprint', 'print'] },
])('$newLines new and $fired sent lines can go by $on', ({ newLines, fired, on }) => {
  const news = { newLineCount: newLines, newDishCount: 0 };
  const buttons = sendButtons(news, fired, false);
  expect(buttons.filter(({ off }) => !off).map(({ mode }) => mode)).toEqual(on);
  expect(sendButtons(news, fired, true)).toEqual(buttons.reverse());
});
