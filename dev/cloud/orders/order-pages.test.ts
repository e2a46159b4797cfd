import { expect, it } from 'vitest';
import { PosCustomerOrdersDocument } from '../../../src/api/operations/customers/customer-page';
import { CancelOrderDocument, DiscardOrderDocument } from '../../../src/api/operations/orders/orders';
import {
  PosArchiveCanceledOrdersDocument,
  PosArchivedCanceledOrdersDocument,
  PosDiscardedOrdersDocument,
} from '../../../src/api/operations/orders/past-orders';
import { askAs, signedBy } from '../ask-as';
import { openHouse } from './service-fixtures';

const MINUTE = 60_000;

it('lists discarded orders only to who has just given their own password', () => {
  const { cloud, open, done } = openHouse();
  for (const orderId of ['first', 'second']) {
    open(orderId);
    done(DiscardOrderDocument, { orderId });
  }
  const read = (proof?: string, minutesAgo = 0) => {
    const token =
      proof && signedBy(proof, cloud.clock.now() - minutesAgo * MINUTE).authorization!.slice('Bearer '.length);
    const asked = { locationId: 'porto', first: 100 };
    const { data, refusal } = askAs(cloud, 'marta')(PosDiscardedOrdersDocument, asked, { 'x-reauth-token': token });
    return data?.ordersByLocation.nodes.map(({ id }) => id) ?? refusal;
  };
  const refused = { code: 'REAUTH_REQUIRED' };
  expect([read(), read('sara'), read('marta', 6)]).toEqual([refused, refused, refused]);
  expect(read('marta', 4)).toEqual(['second', 'first']);
});

it('archives what is canceled, and lists it newest first, page by page', () => {
  const { cloud, open, done } = openHouse();
  const orderIds = ['a', 'b', 'c', 'open'];
  for (const orderId of orderIds) open(orderId);
  for (const orderId of ['a', 'b', 'c'])
    done(CancelOrderDocument, { orderId, reconcile: { occurredAt: '2026-03-06T18:30:00.000Z' } });
  done(PosArchiveCanceledOrdersDocument as never, { orderIds });
  const page = (after: string | null) => {
    const asked = { locationId: 'porto', first: 2, after };
    return askAs(cloud, 'marta')(PosArchivedCanceledOrdersDocument, asked).data!.ordersByLocation;
  };
  const first = page(null);
  expect(first).toMatchObject({ hasMore: true, nodes: [{ id: 'c' }, { id: 'b' }] });
  expect(page(first.endCursor)).toMatchObject({ hasMore: false, nodes: [{ id: 'a' }] });
});

it('tells what a customer has ordered, and what came in for it', () => {
  const { cloud, open, add, pay, done } = openHouse();
  const andrea = { customerId: 'cliente-4' };
  for (const orderId of ['first', 'second', 'tried']) {
    open(orderId);
    add(orderId, `${orderId}-dish`, 'trofie-al-pesto');
    cloud.state.orders.put({ ...cloud.state.orders.get(orderId)!, ...andrea });
  }
  open('of somebody else');
  done(DiscardOrderDocument, { orderId: 'tried' });
  pay('first', 'payment');
  const asked = { locationId: 'porto', ...andrea, first: 5 };
  const read = (from: string) => askAs(cloud, 'marta')(PosCustomerOrdersDocument, { ...asked, from }).data!;
  const { ordersByLocation, customerOrderStats } = read('2026-03-06');
  const [second, first] = ordersByLocation.nodes;
  expect(ordersByLocation.nodes).toMatchObject([{ id: 'second' }, { id: 'first', remainingCents: 0 }]);
  expect(second!.remainingCents).toBe(second!.totalCents);
  expect(customerOrderStats).toEqual({ collectedCents: first!.totalCents, lastOrderAt: second!.createdAt });
  expect(read('2026-03-07').customerOrderStats).toEqual({ collectedCents: 0, lastOrderAt: null });
});
