import { subscribe, type DocumentNode } from 'graphql';
import { beforeEach, expect, it } from 'vitest';
import { operationText } from '../../../src/api/operation-text';
import { PosCustomerFromAccountQrDocument } from '../../../src/api/operations/customers/customers';
import { PosFloorTablesDocument, TableUpdatedDocument } from '../../../src/api/operations/orders/floor';
import {
  AddFreeOrderItemDocument,
  AddOrderCourseDocument,
  ApplyOrderDiscountDocument,
  CancelOrderDocument,
  CloseOrderDocument,
  MoveOrderToTableDocument,
  OrderUpdatedDocument,
  PosChangedOrdersDocument,
  PosOpenOrdersDocument,
  RemoveOrderItemDocument,
  ReorderOrderItemsDocument,
  SendOrderCourseDocument,
  SetOrderCustomerDocument,
  SetOrderDeliveryDocument,
  SetOrderPeopleDocument,
  SubmitOrderDocument,
  UpdateOrderItemDocument,
  type ServerOrder,
} from '../../../src/api/operations/orders/orders';
import { PosOneOrderPaymentsDocument } from '../../../src/api/operations/payments/payments';
import { askAs, signedBy } from '../ask-as';
import { PlaceOnlineOrderDocument } from './online/guests-at-home';
import { openHouse, type House } from './service-fixtures';

let house: House;
beforeEach(() => void (house = openHouse()));

const reconcile = { occurredAt: '2026-03-06T18:30:00.000Z' };

const billOf = ({ items }: ServerOrder) =>
  items
    .flatMap(({ modifiers, ...line }) => [line, ...modifiers])
    .filter(({ status }) => status !== 'deleted')
    .map(({ name, quantity, unitPriceCents, vatRate }) => `${quantity} ${name} ${unitPriceCents} ${vatRate}%`);

const orderAt = (table: string) =>
  askAs(house.cloud, 'marta')(PosFloorTablesDocument, { locationId: 'porto' })
    .data!.floorsWithTables.flatMap(({ tables }) => tables)
    .find(({ name }) => name === table)!.activeOrderId;

/** What a waiter's till is told from now on. */
async function newsOf(document: DocumentNode) {
  const headers = signedBy('luca', house.cloud.clock.now());
  const asked = house.cloud.subscription({
    headers,
    query: operationText(document),
    variables: { locationId: 'porto' },
  });
  const news = (await subscribe(asked as never)) as AsyncGenerator<{ data: Record<string, object> }>;
  return async () => Object.values((await news.next()).value.data)[0];
}

it('serves a table from the first dish to the last cent', async () => {
  const nextOrder = await newsOf(OrderUpdatedDocument);
  const order = house.open('t1', { tableId: 'porto-tavolo-1', people: 3 });
  expect(order).toMatchObject({ displayNumber: '1', totalCents: 750 });
  expect(await nextOrder()).toEqual(order);
  expect(orderAt('1')).toBe('t1');

  house.add('t1', 'trofie', 'trofie-al-pesto', { quantity: 2 });
  const modifierOptionIds = ['impasto-add-senza-glutine', 'aggiunte-add-olive', 'mozzarella-remove-senza-mozzarella'];
  house.add('t1', 'pizza', 'margherita', { modifierOptionIds });
  house.done(UpdateOrderItemDocument, { id: 'pizza', quantity: 2 });
  const oil = { id: 'oil', name: 'Olio da portare via', unitPriceCents: 2000, vatRate: 2200, quantity: 1 };
  const served = house.done(AddFreeOrderItemDocument, { ...oil, orderId: 't1' });
  expect(billOf(served)).toEqual([
    '3 Coperto 250 10%',
    '2 Trofie al pesto 1200 10%',
    '2 Margherita 750 10%',
    '2 Senza glutine 250 10%',
    '2 Olive 100 10%',
    '2 Senza mozzarella 0 10%',
    '1 Olio da portare via 2000 22%',
  ]);
  expect(served.totalCents).toBe(7350);

  const mistaken = house.done(ApplyOrderDiscountDocument, { id: 'half', orderId: 't1', percentBasisPoints: 5000 });
  expect(mistaken.totalCents).toBe(3675);
  expect(house.done(RemoveOrderItemDocument, { id: 'half' }).totalCents).toBe(7350);
  const discounted = house.done(ApplyOrderDiscountDocument, { id: 'sconto', orderId: 't1', amountCents: 350 });
  expect(billOf(discounted).slice(-2)).toEqual(['1 Sconto -255 10%', '1 Sconto -95 22%']);

  house.pay('t1', 'p1', { mode: 'items', items: [{ orderItemId: 'trofie', quantity: 1 }] });
  const aThird = { mode: 'equal_split', splitParts: 3, partsCovered: 1, amountCents: 1934, chargedAmountCents: 1934 };
  const paid = house.pay('t1', 'p2', aThird);
  expect(house.pay('t1', 'p2', aThird)).toEqual(paid);
  expect(house.order('t1')).toMatchObject({ totalCents: 7000, paidCents: 3134 });
  expect(house.pay('t1', 'p3', { method: 'card' })).toMatchObject({ amountCents: 3866, status: 'completed' });
  const closed = house.done(CloseOrderDocument, { orderId: 't1', reconcile });
  expect(closed).toMatchObject({ status: 'closed', paidCents: 7000 });
  expect(orderAt('1')).toBeNull();

  const { data } = askAs(house.cloud, 'luca')(PosOneOrderPaymentsDocument, { locationId: 'porto', id: 't1' });
  expect(data!.order!.payments.map(({ idempotencyKey, lines }) => [idempotencyKey, lines[0]])).toEqual([
    ['p1', { sourceOrderItemId: 'trofie', quantity: 1 }],
    ['p2', { sourceOrderItemId: null, quantity: 1 }],
    ['p3', { sourceOrderItemId: null, quantity: 1 }],
  ]);
});

it('seats guests once, whichever till heard of them first', async () => {
  const nextTable = await newsOf(TableUpdatedDocument);
  house.open('t1', { tableId: 'porto-tavolo-1', people: 2 });
  expect(await nextTable()).toMatchObject({ name: '1' });
  const second = house.open('t2', { tableId: 'porto-tavolo-1', people: 4 });
  expect(second).toMatchObject({ id: 't1', displayNumber: '1', totalCents: 500 });
  expect(house.done(SetOrderPeopleDocument, { orderId: 't1', people: 4 }).totalCents).toBe(1000);

  house.open('bar');
  const move = (tableId: string) => house.refusalOf(MoveOrderToTableDocument, { orderId: 'bar', tableId });
  expect(move('porto-tavolo-1')).toMatchObject({ code: 'ORDERS_VALIDATION_ERROR', rule: 'table_occupied' });
  expect(move('porto-tavolo-2')).toBeUndefined();
  expect(move('porto-tavolo-3')).toBeUndefined();
  expect([orderAt('1'), orderAt('2'), orderAt('3')]).toEqual(['t1', null, 'bar']);
});

it('sends the kitchen what is new, by courses, and a sheet only where no till printed one', () => {
  house.open('t1', { tableId: 'porto-tavolo-1', people: 2 });
  house.add('t1', 'acciughe', 'acciughe-ripiene');
  house.done(AddOrderCourseDocument, { id: 'primi', orderId: 't1', productId: 'segue-primi' });
  house.done(AddOrderCourseDocument, { id: 'secondi', orderId: 't1', productId: null });
  house.add('t1', 'trofie', 'trofie-al-pesto', { courseItemId: 'primi' });
  house.add('t1', 'cima', 'cima-alla-genovese');

  const itemIds = ['acciughe', 'trofie', 'the covers, as this till knows them'];
  const sent = house.done(SubmitOrderDocument, { orderId: 't1', itemIds, printedByTerminal: true });
  expect(sent.items.map(({ name, status }) => `${name} ${status}`)).toEqual([
    'Coperto fired',
    'Acciughe ripiene fired',
    'Primi new',
    'Trofie al pesto fired',
    'Segue new',
    'Cima alla genovese new',
  ]);
  expect([...house.cloud.state.printJobs]).toEqual([]);

  house.done(SubmitOrderDocument, { orderId: 't1' });
  house.done(SendOrderCourseDocument, { orderId: 't1', courseItemId: 'primi' });
  const cima = { name: 'Cima alla genovese', primaryDepartmentIds: ['porto-cucina'] };
  expect([...house.cloud.state.printJobs]).toMatchObject([
    { terminalId: 'porto-cassa-1', message: { tableName: '1', items: [{ name: 'Segue', courseMarker: true }, cima] } },
    { message: { kind: 'course', courseName: 'Primi', items: [{ name: 'Trofie al pesto' }] } },
  ]);
});

it('tells the kitchen when a guest at home expects the dishes, and where', () => {
  const home = { street: 'Via Luccoli', houseNumber: '11', postalCode: '16123', city: 'Genova' };
  const guest = { customerName: 'Pietro', customerPhone: '348', productIds: ['patate-fritte'], isPaid: false };
  house.done(PlaceOnlineOrderDocument, { channel: 'delivery', ...guest, ...home });
  house.done(PlaceOnlineOrderDocument, { channel: 'takeaway', ...guest });
  const [delivery, takeaway] = Array.from(house.cloud.state.printJobs, ({ message }) => message);
  expect(delivery).toMatchObject({ pickupAt: expect.stringMatching(/^2026-03-06T/), deliveryAddress: home });
  expect(takeaway).toHaveProperty('pickupAt');
  expect(takeaway).not.toHaveProperty('deliveryAddress');
});

it('charges a beer by its size in whichever course it comes', () => {
  house.open('t1');
  for (const id of ['primi', 'secondi']) house.done(AddOrderCourseDocument, { id, orderId: 't1', productId: null });
  const [, media] = house.cloud.state.modifierGroups.get('misura')!.options;
  const beer = { courseItemId: 'primi', modifierOptionIds: [media!.id] };
  expect(house.add('t1', 'beer', 'birra-alla-spina', beer).totalCents).toBe(media!.price.priceCents);
});

it('charges a delivery by its zone', () => {
  house.open('door', { channel: 'delivery' });
  house.add('door', 'pizza', 'margherita');
  const bring = (zone: number | null) => {
    const deliveryZoneId = zone && `porto-zona-${zone}`;
    return house.done(SetOrderDeliveryDocument, { orderId: 'door', street: 'Via Caffa', deliveryZoneId });
  };
  expect(billOf(bring(1))).toEqual(['1 Margherita 830 10%', '1 Consegna 200 10%']);
  expect(billOf(bring(2))).toEqual(['1 Margherita 830 10%', '1 Consegna 350 10%']);
  expect(() => bring(3)).toThrow('delivery_zone_not_found');
  expect(billOf(bring(null))).toEqual(['1 Margherita 830 10%']);
  bring(1);
  house.pay('door', 'p1', { mode: 'custom', amountCents: 500 });
  expect(() => bring(2)).toThrow('delivery_fee_already_paid');
});

it('tells whose an order is when two records of a guest turn out to be one', async () => {
  house.open('t1');
  house.done(SetOrderCustomerDocument, { orderId: 't1', customerId: 'cliente-1' });
  const nextOrder = await newsOf(OrderUpdatedDocument);
  const account = [...house.cloud.state.guestAccounts].find(({ customerIds }) => customerIds.includes('cliente-1'))!;
  const read = { locationId: 'porto', token: account.id, customerId: 'cliente-3' };
  askAs(house.cloud, 'marta')(PosCustomerFromAccountQrDocument, read);
  expect(await nextOrder()).toMatchObject({ id: 't1', customerId: 'cliente-3' });
});

it('puts lines in the order in which a till dragged them, whatever has gone since', () => {
  house.open('t1');
  for (const id of ['a', 'b', 'c', 'd']) house.add('t1', id, 'caffe');
  house.done(RemoveOrderItemDocument, { id: 'b' });
  const { items } = house.done(ReorderOrderItemsDocument, { orderId: 't1', itemIds: ['d', 'unknown', 'c', 'a'] });
  expect(items.map(({ id }) => id)).toEqual(['d', 'b', 'c', 'a']);
});

it('tells a till page by page what is open, and what has changed since it last asked', () => {
  const ask = askAs(house.cloud, 'luca');
  const ids = ['a', 'b', 'c', 'd', 'e'];
  for (const id of ids) house.open(id);
  const openPage = (after: string | null) =>
    ask(PosOpenOrdersDocument, { locationId: 'porto', first: 2, after }).data!.ordersByLocation;

  const first = openPage(null);
  house.done(CancelOrderDocument, { orderId: 'a', reconcile });
  const second = openPage(first.endCursor);
  const third = openPage(second.endCursor);
  expect([first, second, third].flatMap(({ nodes }) => nodes.map(({ id }) => id))).toEqual(ids);
  expect([first, second, third].map(({ hasMore }) => hasMore)).toEqual([true, true, false]);

  house.add('c', 'caffe', 'caffe');
  const changedSince = (updatedAfter: string) =>
    ask(PosChangedOrdersDocument, { locationId: 'porto', first: 100, updatedAfter }).data!.ordersByLocation;
  const missed = changedSince(first.serverTime);
  expect(missed.nodes.map(({ id, status }) => `${id} ${status}`)).toEqual(['a canceled', 'c open']);
  expect(changedSince(missed.serverTime).nodes).toEqual([]);
});
