import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { askAs } from '../../../dev/cloud/ask-as';
import { executorAs } from '../../../dev/cloud/executor-as';
import { PlaceOnlineOrderDocument, SetFulfillmentStateDocument } from '../../../dev/cloud/orders/online/guests-at-home';
import { openHouse } from '../../../dev/cloud/orders/service-fixtures';
import { CloseOrderDocument, CreateOrderDocument, SetOrderNoteDocument } from '../../api/operations/orders/orders';
import { log } from '../../platform/log';
import { newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { collectedCentsOf } from '../../store/payments/collected-money';
import { createSyncEngine } from '../engine/sync-engine';
import { doSetOrderPickup } from '../gestures/fulfilment/order-customer';
import { closeOrderIfSettled } from '../gestures/order/settled-order';
import { doMoveOrderToTable } from '../gestures/order/table-and-covers';
import { openTillWithCloud } from '../send/till-fixture';
import { PULL_INTERVAL_MS } from './open-orders-pull';
import { keepOrdersPulled } from './use-open-orders-pull';

beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse('2026-03-06T18:25:00.000Z') });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
});
afterEach(() => void vi.useRealTimers());

it('keeps the orders of an evening as the other tills leave them in the cloud', async () => {
  const house = openHouse();
  const db = newTillDb();
  const engine = { status: () => ({ pending: 0 }), subscribe: () => () => {}, noteServerReached() {}, kick() {} };
  const stop = keepOrdersPulled(executorAs(house.cloud, 'marta'), db, engine, 'porto', async () => {});
  const nextPull = () => vi.advanceTimersByTimeAsync(PULL_INTERVAL_MS + 100);
  const orders = () => ['first', 'second'].map((id) => readOrder(db, id)?.status);

  house.open('first', { tableId: 'porto-tavolo-1', people: 3 });
  house.add('first', 'wine', 'barbera-d-asti');
  await nextPull();
  expect(readOrder(db, 'first')).toMatchObject({ status: 'open', tableId: 'porto-tavolo-1', people: 3 });
  expect(readItems(db, 'first').map(({ type }) => type)).toEqual(['cover', 'standard']);

  house.pay('first', 'payment', { mode: 'custom', amountCents: 500 });
  house.open('second');
  await nextPull();
  expect(orders()).toEqual(['open', 'open']);
  expect(collectedCentsOf(db, 'first')).toBe(500);

  house.done(SetOrderNoteDocument, { orderId: 'second', note: 'compleanno' });
  house.pay('first', 'rest');
  house.done(CloseOrderDocument, { orderId: 'first', reconcile: { occurredAt: new Date().toISOString() } });
  await nextPull();
  expect(orders()).toEqual(['closed', 'open']);
  expect(readOrder(db, 'second')?.note).toBe('compleanno');
  stop();
});

it('has an order for later cooked that was paid here before, and closes it then', async () => {
  const { db, cloud, sender, take } = openTillWithCloud();
  const engine = createSyncEngine(sender, db);
  const stop = keepOrdersPulled(executorAs(cloud, 'marta'), db, engine, 'porto', async () => {});
  engine.start();
  const nextPull = () => vi.advanceTimersByTimeAsync(PULL_INTERVAL_MS + 100);
  const house = askAs(cloud, 'marta');
  const guest = { customerName: 'Sofia', customerPhone: '348', productIds: ['panissa-fritta'] };
  const place = (isPaid: boolean) => {
    const input = {
      ...guest,
      locationId: 'porto',
      channel: 'takeaway',
      isPaid,
      scheduledAt: '2026-03-06T21:00:00.000Z',
    };
    return house(PlaceOnlineOrderDocument, { input }).data!.placeOnlineOrder.id;
  };
  const [here, online] = [place(false), place(true)];
  await nextPull();

  take(here, 700);
  closeOrderIfSettled(db, here);
  engine.kick();
  await nextPull();
  const statuses = () => [here, online].map((id) => [readOrder(db, id)?.status, cloud.state.orders.get(id)?.status]);
  expect(statuses()).toEqual([
    ['open', 'open'],
    ['open', 'open'],
  ]);
  for (const orderId of [here, online]) {
    house(SetFulfillmentStateDocument, { input: { orderId, locationId: 'porto', state: 'preparing' } });
  }
  await nextPull();
  expect(statuses()).toEqual([
    ['closed', 'closed'],
    ['open', 'open'],
  ]);
  expect(readItems(db, here)).toMatchObject([{ status: 'fired' }]);
  stop();
  engine.stop();
});

it.each([
  ['without a time for the kitchen', null],
  ['with one', '2026-03-07T17:30:00.000Z'],
])('keeps a cake that is paid ahead in sight until its day is over, %s', async (_what, kitchenReleaseAt) => {
  const { db, cloud, sender, open, add, take } = openTillWithCloud();
  const engine = createSyncEngine(sender, db);
  const id = open(null, 'takeaway');
  add(id);
  const pickup = { customerName: 'Sofia', customerPhone: null, scheduledAt: '2026-03-07T18:00:00.000Z' };
  doSetOrderPickup(db, { orderId: id, locationId: 'porto', ...pickup });
  take(id, 750);
  closeOrderIfSettled(db, id);
  const stop = keepOrdersPulled(executorAs(cloud, 'marta'), db, engine, 'porto', async () => {});
  engine.start();
  const statusAt = async (instant: string) => {
    vi.setSystemTime(Date.parse(instant));
    await vi.advanceTimersByTimeAsync(2 * PULL_INTERVAL_MS);
    return [readOrder(db, id)?.status, cloud.state.orders.get(id)?.status];
  };
  expect(await statusAt('2026-03-07T09:00:00.000Z')).toEqual(['open', 'open']);
  const { orders } = cloud.state;
  orders.put({ ...orders.get(id)!, kitchenReleaseAt });
  expect(await statusAt('2026-03-07T22:00:00.000Z')).toEqual(['open', 'open']);
  expect(await statusAt('2026-03-08T07:00:00.000Z')).toEqual(['closed', 'closed']);
  stop();
  engine.stop();
});

it('puts an order back at once when somebody was quicker at its new table', async () => {
  const { db, cloud, sender, ...till } = openTillWithCloud();
  const engine = createSyncEngine(sender, db);
  const stop = keepOrdersPulled(executorAs(cloud, 'marta'), db, engine, 'porto', async () => {});
  engine.start();
  const id = till.open('porto-tavolo-1');
  engine.kick();
  await vi.advanceTimersByTimeAsync(1000);

  const other = { id: 'other', locationId: 'porto', channel: 'dine_in', tableId: 'porto-tavolo-2', people: 2 } as const;
  askAs(cloud, 'marta')(CreateOrderDocument, { input: other });
  doMoveOrderToTable(db, { orderId: id, tableId: 'porto-tavolo-2' });
  engine.kick();
  await vi.advanceTimersByTimeAsync(1000);
  expect(readOrder(db, id)?.tableId).toBe('porto-tavolo-1');
  stop();
  engine.stop();
});
