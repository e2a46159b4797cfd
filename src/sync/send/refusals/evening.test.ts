import { executorAs } from '../../../../dev/cloud/executor-as';
import { GraphqlRequestError } from '../../../api/graphql-executor';
import type { RecordPaymentInput } from '../../../domain/payments/checkout/record-payment-input';
import { loadAtRestKey } from '../../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../../platform/key-store/index.node';
import { newId } from '../../../platform/random/new-id';
import { houseInstant } from '../../../store/server-clock';
import { syncCustomers } from '../../../store/catalogue/syncs/sync-customers';
import { normalizeCustomerFields } from '../../../store/customers/customer-fields';
import { upsertLocalCustomerFields } from '../../../store/customers/customers';
import { recordLocalPayment } from '../../../store/payments/local-payment';
import { recordPaymentCommand } from '../../outbox/commands/order-commands';
import { enqueue } from '../../outbox/queue/enqueue';
import { beforeEach, expect, it, vi } from 'vitest';
import {
  ApplyOrderDiscountDocument,
  RemoveOrderItemDocument,
  SetOrderPeopleDocument,
  SubmitOrderDocument,
  UpdateOrderItemDocument,
} from '../../../api/operations/orders/orders';
import { RecordPaymentDocument } from '../../../api/operations/payments/payments';
import { readOrder } from '../../../store/orders/work-order';
import { readItems } from '../../../store/orders/work-order-item';
import { doApplyDiscount } from '../../gestures/discounts/apply-discount';
import { doSetOrderDelivery } from '../../gestures/fulfilment/delivery';
import { doSetOrderCustomer, doSetOrderPickup } from '../../gestures/fulfilment/order-customer';
import { doSubmitOrder } from '../../gestures/kitchen/submit-order';
import { doUpdateItemQuantity } from '../../gestures/lines/item-quantity';
import { doSetItemNote } from '../../gestures/lines/notes';
import { doRemoveOrderItem } from '../../gestures/lines/remove-item';
import { doSetOrderItemModifiers } from '../../gestures/modifiers/set-item-modifiers';
import { doCancelOrder, doDiscardOrder } from '../../gestures/order/order-life';
import { doSetOrderPeople } from '../../gestures/order/table-and-covers';
import { doAddFreeItem } from '../../gestures/prices/add-free-item';
import { doUpdateItemPrice } from '../../gestures/prices/update-price';
import { resumeParked } from '../../outbox/queue/command-moves';
import { unseenOutcomes } from '../../outbox/queue/unseen-outcomes';
import { doAddCourse } from '../../gestures/courses/add-course';
import { doSendCourse } from '../../gestures/courses/send-course';
import { openEvening, type Evening } from './evening-fixture';

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

const OPTION = { productId: null, name: 'Bufala', unitPriceCents: 250, vatRateBasisPoints: 1000 };
const GONE = { ...OPTION, optionId: 'gone' };

/** What the office or a colleague does while the till is out of reach, and what is done here. */
type Case = [what: string, elsewhere: (evening: Evening) => unknown, here: (evening: Evening) => unknown];

const nothing = () => {};
const changeProduct = (id: string, change: object) => (evening: Evening) =>
  evening.state.products.put({ ...evening.state.products.get(id)!, ...change });
const removedElsewhere = (evening: Evening) => evening.elsewhere(RemoveOrderItemDocument, { id: evening.octopus });

const OLIVES = {
  optionId: 'aggiunte-add-olive',
  productId: 'olive-100',
  name: 'Olive',
  unitPriceCents: 100,
  vatRateBasisPoints: 1000,
};

const HEALS: Case[] = [
  ['a dish that is off the menu', changeProduct('tiramisu', { status: 'disabled' }), nothing],
  ['a dish whose price is typed from now on', changeProduct('tiramisu', { askPrice: { vatRate: 10 } }), nothing],
  ['a dish whose name is typed from now on', changeProduct('tiramisu', { askName: true }), nothing],
  [
    'a dish that was cheaper',
    changeProduct('tiramisu', { prices: { dine_in: { priceCents: 500, vatRate: 10 } } }),
    nothing,
  ],
  [
    'a dish that was dearer',
    changeProduct('tiramisu', { prices: { dine_in: { priceCents: 900, vatRate: 10 } } }),
    nothing,
  ],
  [
    'an option that is gone, on a new dish',
    nothing,
    ({ add, orderId }) => add(orderId, 'margherita', { quantity: 2, modifiers: [GONE] }),
  ],
  [
    'an option that is gone, on a dish that was there',
    nothing,
    ({ db, pizza }) => doSetOrderItemModifiers(db, { itemId: pizza, modifiers: [GONE], printCorrection: false }),
  ],
  [
    'a dish of which there are two now, that a colleague took off',
    removedElsewhere,
    ({ db, octopus }) => doUpdateItemQuantity(db, octopus, 2),
  ],
  ['a dish that was to be sent, that a colleague took off', removedElsewhere, nothing],
  [
    'the same dish removed twice',
    removedElsewhere,
    ({ db, orderId, octopus }) => doRemoveOrderItem(db, { orderId, itemId: octopus }),
  ],
  [
    'a discount given elsewhere',
    ({ elsewhere, orderId }) => elsewhere(ApplyOrderDiscountDocument, { id: 'd', orderId, percentBasisPoints: 1000 }),
    nothing,
  ],
  [
    'a dish taken off under a discount that only the next one covers',
    ({ elsewhere, orderId, pizza }) =>
      Promise.all([
        elsewhere(ApplyOrderDiscountDocument, { id: 'd', orderId, amountCents: 1300 }),
        elsewhere(UpdateOrderItemDocument, { id: pizza, quantity: 1 }),
      ]),
    ({ db, orderId, octopus }) => doRemoveOrderItem(db, { orderId, itemId: octopus }),
  ],
  [
    'a discount that exceeds what is left',
    removedElsewhere,
    ({ db, orderId }) => doApplyDiscount(db, { orderId, amountCents: 1000 }),
  ],
  [
    'a note on a dish that is being cooked',
    ({ elsewhere, orderId, octopus }) => elsewhere(SubmitOrderDocument, { orderId, itemIds: [octopus] }),
    ({ db, octopus }) => doSetItemNote(db, octopus, 'ben cotto'),
  ],
  [
    'a reprint beside new guests',
    ({ elsewhere, orderId }) => elsewhere(SetOrderPeopleDocument, { orderId, people: 0 }),
    ({ db, orderId, add }) => {
      add(orderId, 'margherita');
      doSubmitOrder(db, orderId);
      doSubmitOrder(db, orderId, { mode: 'reprint' });
    },
  ],
  [
    'a course that the menu no longer has',
    nothing,
    ({ db, orderId }) => doAddCourse(db, orderId, { productId: 'gone', name: 'Dolci' }),
  ],
  [
    'a course that a colleague took off',
    ({ elsewhere }) => elsewhere(RemoveOrderItemDocument, { id: 'course' }),
    ({ db, orderId }) => doSendCourse(db, orderId, 'course'),
  ],
  [
    'a customer whose records became one',
    nothing,
    ({ db, orderId, locationId }) => {
      doSetOrderCustomer(db, { orderId, locationId, customerId: 'gone' });
      const pickup = { customerName: 'Ada', customerPhone: null, scheduledAt: null };
      doSetOrderPickup(db, { orderId, locationId, customerId: 'gone', ...pickup });
    },
  ],
];

it.each(HEALS)('what guests paid is on the bill: %s', async (_what, elsewhere, here) => {
  const evening = await openEvening();
  const { db, orderId } = evening;
  if (_what.includes('course that a colleague')) {
    doAddCourse(db, orderId, null, {
      commandId: 'c',
      occurredAt: new Date().toISOString(),
      actorUserId: null,
      forwardingTerminalId: '',
      variables: { id: 'course', orderId, locationId: 'porto' },
    });
    await evening.drain();
  }
  await elsewhere(evening);
  here(evening);
  const paidCents = evening.finish();
  await evening.drain();
  const order = evening.serverOrder(orderId)!;
  expect({ asked: evening.asked(), status: order.status, paid: order.paidCents, total: order.totalCents }).toEqual({
    asked: [],
    status: 'closed',
    paid: paidCents,
    total: paidCents,
  });
});
const CAFFA = {
  street: 'Via Caffa',
  houseNumber: '8',
  postalCode: '16129',
  city: 'Genova',
  province: 'GE',
  notes: null,
};
const deliver = (evening: Evening, given: { deliveryZoneId: string | null; addressId?: string | null }) => {
  const { db, orderId, locationId } = evening;
  doSetOrderDelivery(db, { orderId, locationId, ...CAFFA, ...given });
};
const ZONE = 'porto-zona-1';

it.each<Case>([
  [
    'to a zone that the office has archived',
    ({ state }) => state.deliveryZones.put({ ...state.deliveryZones.get(ZONE)!, archivedAt: '2026-03-01' }),
    (evening) => deliver(evening, { deliveryZoneId: ZONE }),
  ],
  [
    'to a zone that the office has deleted',
    ({ state }) => state.deliveryZones.delete(ZONE),
    (evening) => deliver(evening, { deliveryZoneId: ZONE }),
  ],
  ['to an address that is gone', nothing, (evening) => deliver(evening, { deliveryZoneId: null, addressId: 'gone' })],
])('what guests paid for a delivery is on the bill: %s', async (_what, elsewhere, here) => {
  const evening = await openEvening('delivery');
  elsewhere(evening);
  here(evening);
  const paidCents = evening.finish();
  await evening.drain();
  expect(evening.asked()).toEqual([]);
  expect(evening.serverOrder(evening.orderId)).toMatchObject({
    status: 'closed',
    paidCents,
    totalCents: paidCents,
    deliveryStreet: 'Via Caffa',
  });
});

it('closes a bill that guests have paid as they saw it, though the office has raised the cover', async () => {
  const evening = await openEvening();
  const { db, orderId } = evening;
  const cover = { productId: 'coperto', name: 'Coperto', unitPriceCents: 100, vatRatePercent: 10 };
  doSetOrderPeople(db, { orderId, people: 2, cover });
  const paidCents = evening.finish();
  await evening.drain();
  const order = evening.serverOrder(orderId)!;
  expect(order).toMatchObject({ status: 'closed', paidCents });
  expect(order.totalCents).toBeGreaterThan(paidCents);
  expect(unseenOutcomes(db)).toContainEqual(
    expect.objectContaining({ orderId, rule: 'order_not_paid', state: 'done' }),
  );
});

/** The guests pay here in some other way than the whole bill in cash. */
function payAs({ db, orderId, locationId }: Evening, amountCents: number, given: Partial<RecordPaymentInput>): string {
  const id = newId();
  const occurredAt = new Date().toISOString();
  const payment = { orderId, locationId, method: 'cash', emissionType: 'receipt' } as const;
  const taken = { customerId: null, cardTxId: null, lines: null };
  recordLocalPayment(db, { id, ...payment, ...taken, amountCents }, occurredAt);
  const charged = { id, idempotencyKey: id, mode: 'full', chargedAmountCents: amountCents } as const;
  enqueue(db, recordPaymentCommand({ variables: { ...payment, ...charged, ...given }, occurredAt }));
  return id;
}

const byDish = ({ octopus }: Evening): Partial<RecordPaymentInput> => ({
  mode: 'items',
  items: [{ orderItemId: octopus, quantity: 1 }],
});

it.each<[what: string, elsewhere: Case[1], given: (evening: Evening) => Partial<RecordPaymentInput>]>([
  ['for a dish that a colleague took off', removedElsewhere, byDish],
  [
    'for a dish whose price a colleague changed',
    ({ elsewhere, octopus }) => elsewhere(UpdateOrderItemDocument, { id: octopus, unitPriceCents: 1200 }),
    byDish,
  ],
  ['by a customer whose two records became one', nothing, () => ({ customerId: 'gone' })],
])('records money that guests paid %s, and what the others paid behind it', async (_what, elsewhere, given) => {
  const evening = await openEvening();
  await elsewhere(evening);
  const first = payAs(evening, 1400, given(evening));
  const paidCents = 1400 + evening.finish();
  await evening.drain();
  expect(evening.asked()).toEqual([]);
  expect(evening.serverPayments(evening.orderId)).toMatchObject([{ idempotencyKey: first, amountCents: 1400 }, {}]);
  expect(evening.serverOrder(evening.orderId)).toMatchObject({ status: 'closed', paidCents, totalCents: paidCents });
});

it('goes on with the record that is left of a customer’s two', async () => {
  const evening = await openEvening();
  const { db, state, locationId, orderId } = evening;
  await syncCustomers(executorAs(evening.cloud, 'marta'), db, locationId);
  const giulia = state.customers.get('cliente-1')!;
  const fields = { ...normalizeCustomerFields(giulia), nickname: 'Giù' };
  upsertLocalCustomerFields(db, { id: 'gone', locationId, origin: 'server', kind: 'fiscal', fields });
  doSetOrderCustomer(db, { orderId, locationId, customerId: 'gone' });
  evening.finish();
  await evening.drain();
  expect(evening.serverOrder(orderId)).toMatchObject({ status: 'closed', customerId: 'cliente-1' });
});

it('asks about a dish that nobody has sent or paid, until it is taken off or the kitchen waits', async () => {
  const evening = await openEvening();
  const { db, orderId, add, drain, asked } = evening;
  changeProduct('tiramisu', { status: 'disabled' })(evening);
  const dishes = [add(orderId, 'tiramisu'), add(orderId, 'tiramisu')];
  await drain();
  expect(asked()).toEqual(['addOrderItem no_price_for_channel']);
  doRemoveOrderItem(db, { orderId, itemId: dishes[0]! });
  await drain();
  expect([asked(), unseenOutcomes(db)]).toEqual([['addOrderItem no_price_for_channel'], []]);
  doSubmitOrder(db, orderId);
  await drain();
  expect([asked(), unseenOutcomes(db)]).toMatchObject([[], [{ kind: 'addOrderItem' }]]);
  expect(evening.serverOrder(orderId)!.items.at(-1)).toMatchObject({ type: 'free', name: 'Tiramisù', status: 'fired' });
});

it('sells at the nearest VAT rate what was sold at one that is gone', async () => {
  const evening = await openEvening();
  const { db, orderId, state } = evening;
  const business = state.businesses.get('levante')!;
  state.businesses.put({ ...business, vatRates: business.vatRates.filter(({ basisPoints }) => basisPoints !== 2200) });
  doAddFreeItem(db, { orderId, name: 'Torta', unitPriceCents: 500, vatRateBasisPoints: 2200, quantity: 1 });
  const paidCents = evening.finish();
  await evening.drain();
  const order = evening.serverOrder(orderId)!;
  expect(order).toMatchObject({ status: 'closed', paidCents, totalCents: paidCents });
  expect(order.items.find(({ name }) => name === 'Torta')).toMatchObject({ vatRate: 10 });
});

it.each([
  ['cancelled', doCancelOrder],
  ['given up', doDiscardOrder],
])(
  'a table with money on it that was %s here comes back, and the next guests have an order of their own',
  async (_what, end) => {
    const evening = await openEvening();
    const { db, orderId, add } = evening;
    await evening.elsewhere(RecordPaymentDocument, evening.paidElsewhere(500));
    end(db, orderId);
    const next = evening.open('porto-tavolo-4');
    add(next, 'margherita');
    evening.pay(next);
    await evening.drain();
    expect(evening.asked()).toEqual([]);
    expect(readOrder(db, orderId)).toMatchObject({ status: 'open' });
    expect(evening.serverOrder(next)).toMatchObject({ status: 'closed', paidCents: 750, tableId: null });
  },
);

it('does in the name of whoever is at work what was approved on a handheld too long ago to prove', async () => {
  await loadAtRestKey(memoryKeyStore());
  const evening = await openEvening();
  const { db, orderId, add } = evening;
  const onHandheld = { commandId: newId(), occurredAt: houseInstant(), actorUserId: 'luca', forwardingTerminalId: '1' };
  doCancelOrder(db, orderId, { ...onHandheld, variables: { orderId, locationId: 'porto' }, signerToken: '' });
  const next = evening.open('porto-tavolo-4');
  add(next, 'margherita');
  await evening.drain();
  expect(evening.asked()).toEqual([]);
  expect(evening.serverOrder(orderId)).toMatchObject({ status: 'canceled' });
  expect(evening.serverOrder(next)).toMatchObject({ status: 'open', totalCents: 750, tableId: 'porto-tavolo-4' });
});

it('waits with the money only for the right to what comes before it, until somebody has it', async () => {
  const evening = await openEvening();
  const { db, state, orderId } = evening;
  const grant = [...state.grants].find((one) => one.userId === 'marta' && one.locationId === 'porto')!;
  state.grants.put({ ...grant, permissions: grant.permissions.filter((key) => key !== 'order.discount') });
  doApplyDiscount(db, { orderId, percentBasisPoints: 1000 });
  const paidCents = evening.finish();
  await evening.drain();
  expect([evening.asked(), evening.serverOrder(orderId)!.paidCents]).toEqual([
    ['applyOrderDiscount permission_missing'],
    0,
  ]);
  state.grants.put(grant);
  resumeParked(db);
  await evening.drain();
  expect(evening.serverOrder(orderId)).toMatchObject({ status: 'closed', paidCents, totalCents: paidCents });
});

it('takes a price that somebody lowered here for none that the office has raised', async () => {
  const evening = await openEvening();
  const { db, orderId, add } = evening;
  const dish = add(orderId, 'margherita', { modifiers: [OLIVES] });
  const option = readItems(db, orderId).find(({ parentId }) => parentId === dish)!;
  doUpdateItemPrice(db, option.id, 50);
  const paidCents = evening.finish();
  await evening.drain();
  const order = evening.serverOrder(orderId)!;
  expect([order.status, order.totalCents, order.paidCents, unseenOutcomes(db)]).toEqual([
    'closed',
    paidCents,
    paidCents,
    [],
  ]);
  expect(order.items.find(({ id }) => id === dish)).toMatchObject({
    modifiers: [{ name: 'Olive', unitPriceCents: 50 }],
  });
});

it('opens an order without its table rather than not at all', async () => {
  const evening = await openEvening();
  const { db, sender } = evening;
  const { execute } = sender;
  const table = 'porto-tavolo-5';
  sender.execute = async (document, variables, options) => {
    const { input } = variables as { input?: { tableId?: string } };
    if (input?.tableId !== table) return execute(document, variables, options);
    const rule = 'a_rule_of_tomorrow';
    const code = 'ORDERS_VALIDATION_ERROR';
    throw new GraphqlRequestError(rule, { serverAnswered: true, code, extensions: { code, rule } });
  };
  const orderId = evening.open(table);
  evening.add(orderId, 'margherita');
  doSubmitOrder(db, orderId);
  evening.pay(orderId);
  // Where it has given up, it goes on with its next look at the queue.
  for (const _ of [1, 2]) await evening.drain();
  expect(evening.asked()).toEqual([]);
  expect(evening.serverOrder(orderId)).toMatchObject({ status: 'closed', paidCents: 750, totalCents: 750 });
});
