import { expect, it, vi } from 'vitest';
import { graphqlExecutor } from '../../api/execute-graphql';
import { openTillDb } from '../../store/db/open-till';
import { addItem, addOrder } from '../../store/orders/order-fixtures';
import { listedPayment } from '../../store/payments/payment-fixtures';
import { checkoutOffReason } from '../actions/checkout-off-reason';
import { openRegister } from './register-fixture';

it('learns at another till whose invoice follows, before anybody can take the same bill again', async () => {
  const { items: _items, ...payment } = listedPayment('later', { method: 'fatturaASeguire', status: 'deferred' });
  const order = { id: 'order', payments: [{ ...payment, lines: [] }] };
  vi.spyOn(graphqlExecutor, 'execute').mockResolvedValue({ order });
  const db = openTillDb(':memory:');
  addOrder(db, 'order', { paidCents: 0, serverUpdatedAt: '2026-03-01T20:00:00.000Z' });
  addItem(db, 'order', 'lunch', { unitPriceCents: 1000 });
  const stop = openRegister('order', db).page.comeToFront();
  await vi.waitFor(() => expect(checkoutOffReason(db, 'order', 1000)).toMatch('già stato incassato'));
  stop();
});
