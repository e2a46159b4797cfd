import { beforeEach, expect, it, vi } from 'vitest';
import { emptyCustomerFields } from '../../../store/customers/customer-fields';
import { readCustomer } from '../../../store/customers/customers';
import { doCreateCustomer, doUpdateCustomer } from '../../gestures/customers/save-customer';
import { doSetOrderDelivery } from '../../gestures/fulfilment/delivery';
import { doSetOrderCustomer, doSetOrderPickup } from '../../gestures/fulfilment/order-customer';
import { doCancelOrder } from '../../gestures/order/order-life';
import { recordPaymentCommand } from '../../outbox/commands/order-commands';
import { enqueue } from '../../outbox/queue/enqueue';
import { laneToWaitFor } from '../../outbox/queue/lanes-to-wait-for';
import { unsentCount } from '../../outbox/queue/outbox-queries';
import { openEvening, type Evening } from '../refusals/evening-fixture';

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

const locationId = 'porto';
const PICKUP = { customerName: 'Ada', customerPhone: '347 1', scheduledAt: null };
const DOOR = { street: 'Via Caffa', houseNumber: '8', postalCode: '16129', city: 'Genova', province: 'GE' };

/** Somebody whose tax number was mistyped: the cloud doesn't take them before it is corrected. */
const mistype = ({ db }: Evening) =>
  doCreateCustomer(db, {
    locationId,
    fields: { ...emptyCustomerFields(), firstName: 'Ada', lastName: 'Riva', vatNumber: 'IT123' },
  });

const correct = ({ db }: Evening, id: string) =>
  doUpdateCustomer(db, locationId, id, { ...readCustomer(db, locationId, id)!, vatNumber: null });

const MISTYPED = 'createCustomer vat_number_invalid';

it.each<[what: string, said: (evening: Evening, customerId: string) => void]>([
  ['sits here', ({ db, orderId }, customerId) => doSetOrderCustomer(db, { orderId, locationId, customerId })],
  [
    'comes for it',
    ({ db, orderId }, customerId) => doSetOrderPickup(db, { orderId, locationId, customerId, ...PICKUP }),
  ],
  [
    'has it brought',
    ({ db, orderId }, customerId) => {
      doSetOrderPickup(db, { orderId, locationId, customerId, ...PICKUP });
      doSetOrderDelivery(db, { orderId, locationId, ...DOOR, addressId: 'theirs', notes: null, deliveryZoneId: null });
    },
  ],
])(
  'takes kitchen and money past a customer to be corrected who %s, and brings them to their order then',
  async (what, said) => {
    const evening = await openEvening(what === 'has it brought' ? 'delivery' : 'dine_in');
    const { orderId, drain, asked, serverOrder } = evening;
    const customerId = mistype(evening);
    said(evening, customerId);
    const paidCents = evening.finish();
    await drain();
    expect(asked()).toEqual([MISTYPED]);
    expect(serverOrder(orderId)).toMatchObject({ status: 'closed', paidCents, customerId: null });
    correct(evening, customerId);
    await drain();
    expect(asked()).toEqual([]);
    expect(serverOrder(orderId)).toMatchObject({ status: 'closed', customerId });
  },
);

it('leaves an order to the customer whom somebody has chosen since', async () => {
  const evening = await openEvening();
  const { db, orderId, drain, serverOrder } = evening;
  const customerId = mistype(evening);
  doSetOrderCustomer(db, { orderId, locationId, customerId });
  await drain();
  doSetOrderCustomer(db, { orderId, locationId, customerId: 'cliente-1' });
  await drain();
  correct(evening, customerId);
  await drain();
  expect([evening.asked(), serverOrder(orderId)!.customerId]).toEqual([[], 'cliente-1']);
});

it('lets go of a customer whose order was cancelled before somebody has corrected them', async () => {
  const evening = await openEvening();
  const { db, orderId, drain } = evening;
  const customerId = mistype(evening);
  doSetOrderCustomer(db, { orderId, locationId, customerId });
  await drain();
  doCancelOrder(db, orderId);
  correct(evening, customerId);
  await drain();
  expect([evening.asked(), unsentCount(db)]).toEqual([[], 0]);
});

it('holds up only the invoice of a customer to be corrected, and sends it by itself then', async () => {
  const evening = await openEvening();
  const { db, orderId, drain, asked, serverPayments } = evening;
  const customerId = mistype(evening);
  const payment = { orderId, locationId, method: 'cash', mode: 'custom', emissionType: 'invoice', customerId } as const;
  const variables = { ...payment, id: 'first', idempotencyKey: 'first', amountCents: 750, chargedAmountCents: 750 };
  const waitsForLane = laneToWaitFor(db, customerId);
  enqueue(db, recordPaymentCommand({ variables, occurredAt: new Date().toISOString(), waitsForLane }));
  evening.take(orderId, 1400);
  await drain();
  expect(asked()).toEqual([MISTYPED, 'recordPayment customer_refused']);
  expect(serverPayments(orderId)).toMatchObject([{ amountCents: 1400 }]);
  correct(evening, customerId);
  await drain();
  expect(asked()).toEqual([]);
  expect(serverPayments(orderId)).toMatchObject([{ amountCents: 1400 }, { amountCents: 750 }]);
});
