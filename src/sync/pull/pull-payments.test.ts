import { expect, it, vi } from 'vitest';
import type { OrderWithPayments, ServerPayment } from '../../api/operations/payments/payments';
import { newTillDb } from '../../store/orders/order-fixtures';
import { collectedCentsOf } from '../../store/payments/collected-money';
import { readServerOrderPayments } from '../../store/payments/server-payments';
import { applyOrderSnapshot } from '../snapshots/apply-order-snapshots';
import { snapshotOf } from '../snapshots/snapshot-fixtures';
import { answering } from './pull-fixtures';
import { pullOpenOrderPayments, pullOrderPayments } from './pull-payments';

const payment: ServerPayment = {
  id: 'payment',
  idempotencyKey: null,
  mode: 'items',
  status: 'completed',
  method: 'card',
  amountCents: 1700,
  splitParts: null,
  partsCovered: null,
  createdAt: '2026-03-01T21:00:00.000Z',
  emissionType: 'receipt',
  lines: [
    { sourceOrderItemId: 'pizza', quantity: 2 },
    { sourceOrderItemId: null, quantity: 1 },
    { sourceOrderItemId: 'water', quantity: 0 },
  ],
};

it('keeps who paid for what, of every open order or of one', async () => {
  const db = newTillDb();
  const page = (orders: OrderWithPayments[], endCursor: string | null) => ({
    ordersByLocation: { nodes: orders, hasMore: endCursor !== null, endCursor },
  });
  const { executor } = answering(
    page([{ id: 'first', payments: [payment] }], 'cursor'),
    page([{ id: 'second', payments: [] }], null),
    { order: { id: 'second', payments: [payment] } },
  );
  expect(await pullOpenOrderPayments(executor, db, 'trattoria')).toEqual(['first', 'second']);
  expect(readServerOrderPayments(db, 'first')).toMatchObject([
    { amountCents: 1700, items: [{ orderItemId: 'pizza', quantity: 2 }] },
  ]);
  expect(readServerOrderPayments(db, 'second')).toEqual([]);
  await pullOrderPayments(executor, db, 'trattoria', 'second');
  expect(readServerOrderPayments(db, 'second')).toHaveLength(1);
});

it("doesn't forget a payment that it hears of while a list without it is on its way", async () => {
  vi.useFakeTimers();
  const db = newTillDb();
  const execute = async () => {
    vi.advanceTimersByTime(1000);
    applyOrderSnapshot(db, snapshotOf('order', { paidCents: 1700, askedAt: new Date().toISOString() }));
    vi.advanceTimersByTime(1000);
    return { order: { id: 'order', payments: [] } } as never;
  };
  await pullOrderPayments({ execute }, db, 'trattoria', 'order');
  vi.useRealTimers();
  expect(collectedCentsOf(db, 'order')).toBe(1700);
});
