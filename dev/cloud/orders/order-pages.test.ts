import { expect, it } from 'vitest';
import { CancelOrderDocument, DiscardOrderDocument } from '../../../src/api/operations/orders';
import {
  PosArchiveCanceledOrdersDocument,
  PosArchivedCanceledOrdersDocument,
  PosDiscardedOrdersDocument,
} from '../../../src/api/operations/past-orders';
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
