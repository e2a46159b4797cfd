import { expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { readOrder } from '../../store/orders/work-order';
import { doCreateOrder } from '../../sync/gestures/order/order-life';
import { openCheckout } from '../services/checkout-fixture';
import { readCardOntoOrder, takeawayPickup } from './card-onto-order';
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

it.each([
  { isFresh: false, phone: '010' },
  { isFresh: true, phone: null },
])('keeps a phone number that the cloud may still know, fresh: $isFresh', ({ isFresh, phone }) => {
  const order = { id: 'order', customerId: 'rossi', customerName: 'R.', customerPhone: '010', scheduledAt: null };
  const pickup = takeawayPickup(order, 'porto', { id: 'rossi', name: 'Rossi', phone: null }, isFresh);
  expect(pickup).toMatchObject({ customerName: 'Rossi', customerPhone: phone });
});

it('says first what somebody may not do at all', () => {
  const off = { canWriteCustomer: false, orderOffReason: 'chiuso', orderId: '' };
  expect(cardOffReason(off)).toMatch('Con questo accesso');
  expect(cardOffReason({ ...off, canWriteCustomer: true })).toBe('chiuso');
  expect(cardOffReason({ canWriteCustomer: true, orderId: '' })).toMatch('aggiungi un prodotto');
});
