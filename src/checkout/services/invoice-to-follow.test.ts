import { expect, it, vi } from 'vitest';
import { AddOrderItemDocument } from '../../api/operations/orders/orders';
import { newId } from '../../platform/random/new-id';
import { openTillDb } from '../../store/db/open-till';
import { orderTotals } from '../../store/orders/order-totals';
import { readOrder } from '../../store/orders/work-order';
import { remainingCentsOf } from '../../store/payments/collected-money';
import { pullOrder } from '../../sync/pull/pull-orders';
import { pullOrderPayments } from '../../sync/pull/pull-payments';
import { openCheckout } from './checkout-fixture';

it('asks for the late dish alone when a bill whose invoice follows opens again, at every till', async () => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  const { db, executor, services, request, send, serverOrder, ...till } = await openCheckout();
  const orderId = till.open();
  till.sell(orderId, 'Pranzo aziendale', 5000);
  await send();

  const late = {
    id: newId(),
    orderId,
    locationId: 'porto',
    productId: 'margherita',
    quantity: 1,
    modifierOptionIds: [],
  };
  await executor.execute(AddOrderItemDocument, { input: late } as never);
  services.recordPayment(
    request(orderId, { method: 'fatturaASeguire', customerId: 'cliente-1', customerKind: 'fiscal' }),
  );
  await send();
  const elsewhere = openTillDb(':memory:');
  await pullOrder(executor, elsewhere, 'porto', orderId);
  await pullOrderPayments(executor, elsewhere, 'porto', orderId);
  const dueAt = (file: typeof db) => remainingCentsOf(file, orderId, orderTotals(file, orderId).totalCents);
  expect([readOrder(db, orderId)!.status, dueAt(db), dueAt(elsewhere)]).toEqual(['open', 750, 750]);

  services.recordPayment(request(orderId));
  await send();
  expect(serverOrder(orderId)).toMatchObject({ status: 'closed', totalCents: 5750, paidCents: 750 });
});
