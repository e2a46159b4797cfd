import { expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { enqueueSentToPrinterReport } from '../../print/fiscal/delivery-reports';
import { roundHeads, sendAll } from './send-passes';
import { openTillWithCloud } from './till-fixture';

it('tells of each receipt right behind its payment, however many tables wait for the line', async () => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  const till = openTillWithCloud();
  const { db, sender, calls } = till;
  const payments = [1, 2, 3].map((table) => {
    const orderId = till.open(`porto-tavolo-${table}`);
    till.add(orderId);
    const subjectId = till.pay(orderId);
    enqueueSentToPrinterReport(db, { kind: 'receipt', subjectId }, 'porto', 'porto-rt', new Date().toISOString());
    return subjectId;
  });
  while (roundHeads(db).length > 0) await sendAll(sender, db);

  const told = calls.flatMap(({ operation, input }) =>
    operation.startsWith('Record') ? [`${operation} ${String(input.paymentId ?? input.id)}`] : [],
  );
  expect(told).toEqual(payments.flatMap((id) => [`RecordPayment ${id}`, `RecordReceiptSentToPrinter ${id}`]));
  const closed = calls.findIndex(({ operation }) => operation === 'CloseOrder');
  expect(calls.slice(0, closed).filter(({ operation }) => operation.startsWith('Record'))).toHaveLength(6);
});
