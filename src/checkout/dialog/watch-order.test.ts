import { expect, it, onTestFinished, vi } from 'vitest';
import { RecordPaymentDocument } from '../../api/operations/payments/payments';
import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';
import { openCheckout } from '../services/checkout-fixture';
import { readBill } from './bill';
import { watchOrder } from './watch-order';

it('learns what others collect on the order, also after the disk was busy and the network gone', async () => {
  vi.spyOn(log, 'info').mockReturnValue();
  const { db, executor, send, open, sell } = await openCheckout();
  const orderId = open();
  sell(orderId, 'Focaccia', 800);
  await send();

  let isOffline = true;
  const execute: typeof executor.execute = (...call) =>
    isOffline ? Promise.reject(new TypeError('Network request failed')) : executor.execute(...call);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const onAnswer = vi.fn();
  vi.spyOn(db, 'all').mockImplementationOnce(() => {
    throw new DiskError('database is locked');
  });
  const stop = watchOrder({ execute }, { db, locationId: 'porto' }, orderId, onAnswer);
  const payment = { orderId, locationId: 'porto', mode: 'custom', amountCents: 300, method: 'cash' } as const;
  const input = { ...payment, id: 'elsewhere', idempotencyKey: 'elsewhere', emissionType: 'receipt' };
  await executor.execute(RecordPaymentDocument, { input });
  await vi.advanceTimersByTimeAsync(4000);
  expect(readBill(db, orderId).remainingCents).toBe(800);

  isOffline = false;
  await vi.advanceTimersByTimeAsync(3000);
  expect(readBill(db, orderId)).toMatchObject({ remainingCents: 500, paidByAmount: true });
  stop();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(onAnswer).toHaveBeenCalledOnce();
});
