import { expect, it, onTestFinished, vi } from 'vitest';
import { PosDiscardReceiptDocument, RecordReceiptPrintFailureDocument } from '../../api/operations/payments/receipts';
import { createOrderEventApplier } from '../../sync/live/order-event-applier';
import { createPaymentsLookUp } from '../../sync/pull/unknown-payments';
import { toSnapshot } from '../../sync/snapshots/to-snapshot';
import { openCheckout } from './checkout-fixture';

it('has a bill paid again as soon as its receipt is discarded, with a receipt of its own', async () => {
  vi.spyOn(console, 'info').mockReturnValue();
  const { db, executor, services, request, receipts, send, serverOrder, ...till } = await openCheckout();
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 2000);
  const payment = request(orderId);
  services.recordPayment(payment);
  await send();

  const receipt = { locationId: 'porto', paymentId: payment.input.id!, kind: 'sale' } as const;
  const failure = { failure: 'refused', reason: 'printer_refused', occurredAt: new Date().toISOString() };
  await executor.execute(RecordReceiptPrintFailureDocument, { input: { ...receipt, ...failure } });
  await executor.execute(PosDiscardReceiptDocument, { input: receipt });
  const payments = createPaymentsLookUp(executor, db, 'porto');
  const news = createOrderEventApplier({
    db,
    locationId: 'porto',
    debounceMs: 0,
    syncTables: async () => {},
    pullEverything() {},
    lookForPayments: payments.look,
  });
  onTestFinished(() => (news.dispose(), payments.stop()));
  news.push({ kind: 'order', order: toSnapshot(serverOrder(orderId)!, new Date().toISOString()) });
  await expect.poll(() => services.remainingCents(orderId, 2000)).toBe(2000);

  services.recordPayment(request(orderId));
  await send();
  expect(serverOrder(orderId)).toMatchObject({ status: 'closed', paidCents: 2000 });
  expect(receipts.map(({ amountCents }) => amountCents)).toEqual([2000, 2000]);
});
