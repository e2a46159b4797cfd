import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readItems } from '../../../store/orders/work-order-item';
import { takePayment } from '../../../store/payments/payment-fixtures';
import { forwarded, queuedGestures, queuedKinds } from '../gesture-fixtures';
import { doApplyDiscount } from './apply-discount';

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'dish', { unitPriceCents: 1000, sortIndex: 4 });
  addItem(db, 'order', 'removed', { unitPriceCents: 9000, status: 'deleted' });
});

const discounts = () =>
  readItems(db, 'order')
    .filter((line) => line.type === 'discount')
    .map((line) => [line.vatRateBasisPoints, line.unitPriceCents, line.sortIndex]);

it('takes a discount off each VAT rate in proportion, and tells the cloud only what was asked for', () => {
  addItem(db, 'order', 'wine', { unitPriceCents: 1500, quantity: 2, vatRateBasisPoints: 2200 });
  addItem(db, 'order', 'gift card', { type: 'gift_card', unitPriceCents: 5000, vatRateBasisPoints: 0 });
  const request = forwarded({ id: 'discount', amountCents: 500 });
  expect(doApplyDiscount(db, { orderId: 'order', amountCents: 500 }, request)).toEqual({ ok: true });
  expect(discounts()).toEqual([
    [1000, -125, 5],
    [2200, -375, 6],
  ]);
  expect(readItems(db, 'order').find((line) => line.sortIndex === 5)?.id).toBe('discount');
  expect(queuedGestures(db, 'order')).toEqual([{ kind: 'applyOrderDiscount', id: 'discount', amountCents: 500 }]);
});

it('takes a second percentage off what the first has left', () => {
  doApplyDiscount(db, { orderId: 'order', percentBasisPoints: 1000 });
  doApplyDiscount(db, { orderId: 'order', percentBasisPoints: 1000 });
  expect(discounts().map(([, cents]) => cents)).toEqual([-100, -90]);
  expect(queuedGestures(db, 'order')[0]).toMatchObject({ orderId: 'order', percentBasisPoints: 1000 });
});

it.each([
  { why: 'more than the order costs', amount: { amountCents: 1001 }, rule: 'discount_exceeds_total' },
  { why: 'less than a cent', amount: { percentBasisPoints: 4 }, rule: 'discount_exceeds_total' },
  { why: 'a payment taken here', amount: { amountCents: 100 }, paid: true, rule: 'discount_on_paid_item' },
])('refuses a discount over $why', ({ amount, paid, rule }) => {
  if (paid) takePayment(db, 'payment');
  expect(doApplyDiscount(db, { orderId: 'order', ...amount })).toEqual({ ok: false, rule });
  expect(discounts()).toEqual([]);
  expect(queuedKinds(db, 'order')).toEqual([]);
});
