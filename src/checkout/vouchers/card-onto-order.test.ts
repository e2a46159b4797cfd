import { expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { readOrder } from '../../store/orders/work-order';
import { doSetOrderPickup } from '../../sync/gestures/fulfilment/order-customer';
import { doCreateOrder } from '../../sync/gestures/order/order-life';
import { openCheckout } from '../services/checkout-fixture';
import { readCardOntoOrder } from './card-onto-order';
import { cardOffReason } from './card-texts';

/** A till on which a guest shows the card of a customer whom the house knows. */
async function openTill() {
  vi.spyOn(log, 'info').mockReturnValue();
  vi.spyOn(log, 'error').mockReturnValue();
  const { db, cloud, executor } = await openCheckout();
  const { id: token } = [...cloud.state.guestAccounts].find(({ customerIds }) => customerIds.length > 0)!;
  const customerId = cloud.state.guestAccounts.get(token)!.customerIds[0]!;
  return {
    db,
    cloud,
    customerId,
    async read(channel: 'dine_in' | 'takeaway' | 'delivery') {
      const orderId = doCreateOrder(db, { locationId: 'porto', tableId: null, channel, people: 0 });
      const ask = (id: string) => readCardOntoOrder(executor, db, { locationId: 'porto', orderId: id, channel, token });
      return { results: [await ask(orderId), await ask(orderId)], order: readOrder(db, orderId)!, ask };
    },
  };
}

it('puts whoever shows their card onto the order, once', async () => {
  const { read, customerId } = await openTill();
  const { results, order } = await read('dine_in');
  expect(order.customerId).toBe(customerId);
  expect(results).toEqual([
    { kind: 'text', text: expect.stringMatching(/: ora è sull’ordine\.$/) },
    { kind: 'text', text: expect.stringMatching(/: è già su quest’ordine\.$/) },
  ]);
});

it('has a takeaway order fetched by whoever shows their card, with their phone', async () => {
  const { read, customerId } = await openTill();
  const { order } = await read('takeaway');
  expect(order).toMatchObject({ customerId, customerName: expect.any(String), customerPhone: expect.any(String) });
});

it('leaves the address of a delivery to be chosen, and says when there is no such order', async () => {
  const { read, customerId } = await openTill();
  const { results, order, ask } = await read('delivery');
  expect(results[0]).toEqual({ kind: 'pickDelivery', customerId, notice: null });
  expect(order.customerId).toBeNull();
  const { ask: askTakeaway } = await read('takeaway');
  expect(ask).not.toBe(askTakeaway);
  expect(await askTakeaway('unknown')).toEqual({
    kind: 'text',
    text: expect.stringMatching('non è finito sull’ordine'),
  });
});

it('has whoever shows their card called at the number that was given with the order, when they have none', async () => {
  const { db, cloud, customerId, read } = await openTill();
  const { order, ask } = await read('takeaway');
  for (const contact of cloud.state.contacts) cloud.state.contacts.put({ ...contact, phone: null });
  const pickup = {
    orderId: order.id,
    locationId: 'porto',
    customerName: 'R.',
    customerPhone: '010',
    scheduledAt: null,
  };
  doSetOrderPickup(db, { ...pickup, customerId: null });
  await ask(order.id);
  expect(readOrder(db, order.id)).toMatchObject({ customerId, customerPhone: '010' });
});

it('says first what somebody may not do at all', () => {
  const off = { canWriteCustomer: false, orderOffReason: 'chiuso', orderId: '' };
  expect(cardOffReason(off)).toMatch('Con questo accesso');
  expect(cardOffReason({ ...off, canWriteCustomer: true })).toBe('chiuso');
  expect(cardOffReason({ canWriteCustomer: true, orderId: '' })).toMatch('aggiungi un prodotto');
});
