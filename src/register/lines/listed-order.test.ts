import { expect, it } from 'vitest';
import type { WorkOrder } from '../../store/orders/work-order';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import type { WorkOrderItem } from '../../store/orders/work-order-item';
import { queuePayment } from '../../store/payments/payment-fixtures';
import { readListedOrder, type ListedLine } from './listed-order';

function listed(
  lines: Record<string, Partial<WorkOrderItem>>,
  { activeCourseId = null, ...order }: Partial<WorkOrder> & { activeCourseId?: string | null } = {},
) {
  const db = newTillDb();
  addOrder(db, 'order', order);
  Object.entries(lines).forEach(([id, line], sortIndex) =>
    addItem(db, 'order', id, { name: id, productId: id, sortIndex, ...line }),
  );
  return { db, read: () => readListedOrder(db, 'order', activeCourseId) };
}

const idsWhere = (lines: readonly ListedLine[], test: (line: ListedLine) => unknown) =>
  lines.filter(test).map(({ id }) => id);

it('lists the covers, the dishes with their courses, and then what can’t be moved', () => {
  const { read } = listed({
    delivery: { type: 'delivery_fee' },
    pizza: { quantity: 2 },
    buffalo: { parentId: 'pizza', quantity: 2, unitPriceCents: 150 },
    nuts: { parentId: 'pizza', quantity: 2, unitPriceCents: 0, name: 'Senza noci' },
    rare: { parentId: 'pizza', quantity: 2, unitPriceCents: 0 },
    again: { parentId: 'pizza', quantity: 2, unitPriceCents: 150, name: 'buffalo' },
    main: { type: 'course', coursePrintedAt: '2026-03-01T07:05:00Z' },
    off: { type: 'discount', unitPriceCents: -300 },
    more: { type: 'discount', unitPriceCents: -200 },
    gone: { status: 'deleted' },
    cover: { type: 'cover' },
  });
  const { lines, ids, discount } = read();
  expect(ids).toEqual(['cover', 'pizza', 'main', 'delivery']);
  expect(discount).toMatchObject({ signedAmountCents: -500, itemIds: ['off', 'more'] });
  expect(lines[1]).toMatchObject({ totalCents: 2300, modifiers: '+ 4× buffalo € 6,00\nSenza noci\n+ 2× rare' });
  expect(lines[2]!.called).toBe('annuncio richiesto alle 08:05');
  expect(idsWhere(lines, ({ canMove }) => canMove)).toEqual(['pizza', 'main']);
});

it('lets only new and unpaid dishes step, and none of an order with a discount', () => {
  const dishes = { fresh: {}, fired: { status: 'fired' }, paid: { quantity: 3 } } as const;
  const { db, read } = listed(dishes);
  queuePayment(db, 'cash', { mode: 'items', items: [{ orderItemId: 'paid', quantity: 1 }] });
  expect(idsWhere(read().lines, ({ canStep }) => canStep)).toEqual(['fresh']);
  expect(read().lines[2]!.paidQuantity).toBe(1);

  const discounted = listed({ ...dishes, off: { type: 'discount', unitPriceCents: -100 } });
  expect(idsWhere(discounted.read().lines, ({ canStep }) => canStep)).toEqual([]);
  const closed = listed(dishes, { status: 'closed' }).read();
  expect(idsWhere(closed.lines, ({ canStep, canMove }) => canStep || canMove)).toEqual([]);
});

it('tells the lines of the course that is being filled from all others', () => {
  const lines = { before: {}, one: { type: 'course' }, soup: {}, two: { type: 'course' }, cake: {} } as const;
  const inCourse = (activeCourseId: string | null) =>
    listed(lines, { activeCourseId })
      .read()
      .lines.map((line) => line.inActiveCourse);
  expect(inCourse('one')).toEqual([false, true, true, false, false]);
  expect(inCourse(null)).toEqual([null, null, null, null, null]);
});
