import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../store/local-db';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { collectedCentsOf } from '../../store/payments/collected-money';
import { markPaymentSynced } from '../../store/payments/local-payment';
import { takePayment } from '../../store/payments/payment-fixtures';
import { subscribeOrdersTouched } from '../outbox/orders-touched';
import { markDone } from '../outbox/queue/command-moves';
import { queued } from '../outbox/queue/outbox-fixture';
import { applyHeldSnapshot, hasHeldSnapshot, holdAnswerSnapshot, holdPushedSnapshot } from './held-snapshots';
import { snapshotOf } from './snapshot-fixtures';

let db: LocalDb;
beforeEach(() => void (db = newTillDb()));

it('waits for the last gesture on the order, then shows what the cloud made of them and says so', () => {
  const touched: string[][] = [];
  const stop = subscribeOrdersTouched((ids) => void touched.push(ids));
  addOrder(db, 'order', { note: 'mine' });
  const command = queued(db, 'order');
  touched.length = 0;
  holdAnswerSnapshot(db, snapshotOf('order', { note: 'theirs' }));

  expect(applyHeldSnapshot(db, 'order')).toEqual({ applied: [], skipped: ['order'] });
  expect(readOrder(db, 'order')?.note).toBe('mine');
  expect(touched).toEqual([]);
  markDone(db, command);
  expect(applyHeldSnapshot(db, 'order')).toEqual({ applied: ['order'], skipped: [] });
  expect(readOrder(db, 'order')?.note).toBe('theirs');
  expect(touched).toEqual([['order']]);
  expect(applyHeldSnapshot(db, 'order')).toBeNull();
  stop();
});

it('keeps the latest word of the cloud, however it came', () => {
  holdAnswerSnapshot(db, snapshotOf('order', { note: 'answer' }));
  holdPushedSnapshot(db, snapshotOf('order', { note: 'older', updatedAt: '2026-03-01T19:59:59.999Z' }));
  holdPushedSnapshot(db, snapshotOf('order', { note: 'pushed' }));
  applyHeldSnapshot(db, 'order');
  expect(readOrder(db, 'order')?.note).toBe('pushed');
});

it('forgets what the order has overtaken', () => {
  addOrder(db, 'order', { serverUpdatedAt: '2026-03-01T20:00:00.001Z' });
  holdAnswerSnapshot(db, snapshotOf('order'));
  expect(applyHeldSnapshot(db, 'order')).toEqual({ applied: [], skipped: ['order'] });
  expect(hasHeldSnapshot(db, 'order')).toBe(false);
});

it.each([0, 1000])('counts a payment once when an order pushed around it says %i cents', (paidCents) => {
  addOrder(db, 'order');
  takePayment(db, 'payment');
  holdPushedSnapshot(db, snapshotOf('order', { paidCents }));
  markPaymentSynced(db, 'payment', 'known', new Date().toISOString());
  applyHeldSnapshot(db, 'order', () => new Date(Date.now() + 1).toISOString());
  expect(collectedCentsOf(db, 'order')).toBe(1000);
});
