import { expect, it, vi } from 'vitest';
import { graphqlExecutor } from '../../api/execute-graphql';
import { cardAlerts } from '../../card/alerts/card-alert';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import { openTillDb } from '../../store/db/open-till';
import { addItem, addOrder } from '../../store/orders/order-fixtures';
import { listedPayment } from '../../store/payments/payment-fixtures';
import { FulfillmentForm } from '../../checkout/fulfilment/fulfillment-form';
import { checkoutOffReason } from '../actions/checkout-off-reason';
import { pickProduct } from './gestures/pick-product';
import { openRegister, PRODUCTS } from './register-fixture';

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

it('begins the order of somebody who calls with the first thing there is to keep, and keeps what was typed for them', async () => {
  const { page, db, lines } = openRegister();
  const rows = PRODUCTS.map((payload) => ({ id: payload.id, payload }));
  replaceCatalog(db, 'product@takeaway', 'trattoria', rows, '');
  const orders = () => db.all('SELECT customer_phone AS phone, channel, customer_name AS name FROM work_order');
  const call = (phoneNumber: string) => {
    page.open(null, { phoneNumber, channel: 'takeaway' });
    page.showFulfillment();
    const host = {
      db,
      order: page.state.snapshot.order!,
      totalCents: 0,
      onQueued: page.changed,
      onSaved: page.closeDialog,
    };
    const form = new FulfillmentForm({ customerId: null, notice: null }, { ...host, orderToFill: page.orderToFill });
    page.noteTyped(form.keep);
    return form;
  };
  page.showCheckout({ orderId: 'of somebody else', quick: null });
  call('010 1');
  expect(page.state.checkout).toBeNull();
  call('010 2').edit({ customerName: 'Ugo' });
  expect(orders()).toEqual([]);
  call('010 3');
  const ugo = { phone: '010 2', channel: 'takeaway', name: 'Ugo' };
  expect(orders()).toEqual([ugo]);

  await pickProduct(page, 'pizza');
  expect(lines()).toEqual(['1 pizza 800']);
  expect(orders()).toEqual([ugo, { phone: '010 3', channel: 'takeaway', name: null }]);
  page.open(null);
  expect(page.state.snapshot.order).toBeNull();
});

it.each([
  [
    'is paid elsewhere with the dish that was typed here',
    'new',
    'Intanto è stato chiuso altrove. 1 pizza: pagati e mai mandati in cucina.',
  ],
  ['is paid elsewhere', 'fired', 'Intanto è stato chiuso altrove: quello che stavi facendo qui non è stato salvato.'],
] as const)('says what has become of the order whose question goes when it %s', async (_what, status, body) => {
  const db = openTillDb(':memory:');
  addOrder(db, 'order', { serverUpdatedAt: '2026-03-01T20:00:00.000Z' });
  const { page } = openRegister('order', db);
  replaceCatalog(db, 'printer', 'trattoria', [{ id: 'kitchen', payload: { id: 'kitchen' } as never }], '');
  const stop = page.comeToFront();
  await pickProduct(page, 'pizza');
  db.run(`UPDATE outbox_command SET state = 'done'`);
  db.run('UPDATE work_order_item SET status = ?, primary_department_ids = ?', [status, '["oven"]']);
  page.ask({ kind: 'submit' });
  db.run(`UPDATE work_order SET status = 'closed', local_updated_at = ?`, [new Date().toISOString()]);
  await vi.waitFor(() => expect(cardAlerts.get()).toMatchObject([{ body }]));
  cardAlerts.set([]);
  stop();
});
