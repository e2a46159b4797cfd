import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { RecordPaymentDocument } from '../../api/operations/payments/payments';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { newId } from '../../platform/random/new-id';
import { collectedCentsOf, hasUnknownPayments } from '../../store/payments/collected-money';
import { paidItemQuantitiesOf } from '../../store/payments/payment-history';
import { sendAll } from '../send/send-passes';
import { openTillWithCloud, type TillWithCloud } from '../send/till-fixture';
import { pullOpenOrders } from './pull-orders';
import { pullOpenOrderPayments } from './pull-payments';
import { createPaymentsLookUp, UNKNOWN_PAYMENTS_RETRY_MS } from './unknown-payments';

let till: TillWithCloud;
let executor: GraphqlExecutor;
let orderId: string;
let beer: string;
beforeEach(async () => {
  vi.useFakeTimers({ now: Date.parse('2026-03-01T21:00:00.000Z'), toFake: ['Date', 'performance'] });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  till = openTillWithCloud();
  executor = { execute: till.sender.execute };
  orderId = till.open();
  beer = till.add(orderId);
  till.add(orderId);
  await sendEverything();
});
afterEach(() => void vi.useRealTimers());

async function sendEverything(): Promise<void> {
  while ((await sendAll(till.sender, till.db)).sent > 0) vi.advanceTimersByTime(1000);
}

it('counts a payment once after the clock was set back', async () => {
  till.take(orderId, 750);
  await sendEverything();
  const pull = async () => {
    await pullOpenOrders(executor, till.db, 'porto');
    await pullOpenOrderPayments(executor, till.db, 'porto');
    vi.advanceTimersByTime(120_000);
    return collectedCentsOf(till.db, orderId);
  };
  vi.setSystemTime(Date.now() - 300_000);
  expect([await pull(), await pull(), await pull()]).toEqual([750, 750, 750]);
});

it('finds out for which dishes another till was paid, also when nobody answers at first', async () => {
  const key = newId();
  const items = [{ orderItemId: beer, quantity: 1 }];
  const facts = { orderId, locationId: 'porto', method: 'cash', emissionType: 'receipt', mode: 'items', items };
  await executor.execute(RecordPaymentDocument, { input: { id: key, idempotencyKey: key, ...facts } } as never);
  await pullOpenOrders(executor, till.db, 'porto');
  expect([hasUnknownPayments(till.db, orderId), paidItemQuantitiesOf(till.db, orderId).size]).toEqual([true, 0]);

  vi.useFakeTimers();
  const payments = createPaymentsLookUp(executor, till.db, 'porto');
  till.faults.next({ kind: 'cut' });
  payments.look();
  await vi.advanceTimersByTimeAsync(UNKNOWN_PAYMENTS_RETRY_MS);
  expect(hasUnknownPayments(till.db, orderId)).toBe(false);
  expect(paidItemQuantitiesOf(till.db, orderId)).toEqual(new Map([[beer, 1]]));
  payments.stop();
});
