import { expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { queuePayment, takePayment } from '../../store/payments/payment-fixtures';
import { closeOrderIfSettled, excessOf } from '../../sync/gestures/order/settled-order';
import { equalSplitOf, footerRemainingCentsOf, isPaidInFull } from './order-money';

it('can close a bill on which everything is on the house, and none without dishes', () => {
  const db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'cover', { type: 'cover', unitPriceCents: 0 });
  expect(isPaidInFull(db, 'order')).toBe(false);
  addItem(db, 'order', 'pizza', { unitPriceCents: 0 });
  expect(isPaidInFull(db, 'order')).toBe(true);
});

it('follows the money of an order until it can be closed', () => {
  vi.spyOn(log, 'info').mockReturnValue();
  const warnings = vi.spyOn(log, 'warn').mockReturnValue();
  const db = newTillDb();
  addOrder(db, 'order');
  expect(isPaidInFull(db, 'order')).toBe(false);

  addItem(db, 'order', 'pizza', { unitPriceCents: 2000 });
  expect(footerRemainingCentsOf(db, 'order', 2000)).toBeNull();
  takePayment(db, 'half');
  queuePayment(db, 'half', { mode: 'equal_split', splitParts: 2, partsCovered: 1 });
  expect(footerRemainingCentsOf(db, 'order', 2000)).toBe(1000);
  expect(equalSplitOf(db, 'order', 2000)).toEqual({ baseCents: 2000, parts: 2, paidParts: 1 });
  closeOrderIfSettled(db, 'order');
  expect(readOrder(db, 'order')?.status).toBe('open');

  // A dish goes back: what was paid is now the whole bill.
  addItem(db, 'order', 'pizza', { unitPriceCents: 1000 });
  expect(footerRemainingCentsOf(db, 'order', 1000)).toBe(0);
  expect(isPaidInFull(db, 'order')).toBe(true);
  addItem(db, 'order', 'pizza', { unitPriceCents: 900 });
  closeOrderIfSettled(db, 'order');
  expect([excessOf(db, 'order').overpaidCents, readOrder(db, 'order')?.status]).toEqual([100, 'open']);
  addItem(db, 'order', 'pizza', { unitPriceCents: 1000 });
  closeOrderIfSettled(db, 'order');
  expect(readOrder(db, 'order')?.status).toBe('closed');
  closeOrderIfSettled(db, 'order');
  expect(warnings).toHaveBeenCalledOnce();
});
