import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { newTillDb } from './orders/order-fixtures';
import { takePayment } from './payments/payment-fixtures';
import { markPaymentSynced } from './payments/local-payment';
import { tillInstant, tillNow } from './till-time';

const NINE = Date.parse('2026-03-01T21:00:00.000Z');
beforeEach(() => void vi.useFakeTimers({ now: NINE }));
afterEach(() => void vi.useRealTimers());

it('goes on when the clock of the device is set back, and follows it forward', () => {
  const db = newTillDb();
  const before = tillInstant(db);
  vi.setSystemTime(NINE - 300_000);
  vi.advanceTimersByTime(1000);
  expect(tillNow(db)).toBe(NINE + 1000);
  expect(tillInstant(db) > before).toBe(true);
  vi.setSystemTime(NINE + 600_000);
  expect(tillInstant(db)).toBe('2026-03-01T21:10:00.000Z');
});

it('starts after all that the till was told before', () => {
  const db = newTillDb();
  takePayment(db, 'payment');
  markPaymentSynced(db, 'payment', 'known', '2026-03-01T21:05:00.000Z');
  expect(tillInstant(db)).toBe('2026-03-01T21:05:00.001Z');
});
