import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { askAs } from '../../../dev/cloud/ask-as';
import { executorAs } from '../../../dev/cloud/executor-as';
import { PlaceOnlineOrderDocument, SetFulfillmentStateDocument } from '../../../dev/cloud/orders/online/guests-at-home';
import { GraphqlRequestError, type GraphqlExecutor } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { readOrder } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { openTillWithCloud } from '../../sync/send/till-fixture';
import { sendAll } from '../../sync/send/send-passes';
import { ChannelOrdersPage } from './channel-orders-page';
import { OnlineOrders } from './online-orders';

const heard = new Set<() => void>();
const ENGINE = {
  kick() {},
  noteServerReached() {},
  status: () => ({ online: true }),
  subscribe: (listener: () => void) => (heard.add(listener), () => heard.delete(listener)),
} as never;

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
});
afterEach(() => vi.useRealTimers());

function openPage() {
  const till = openTillWithCloud();
  const house = askAs(till.cloud, 'marta');
  const executor = executorAs(till.cloud, 'marta');
  const page = new ChannelOrdersPage(till.db, ENGINE, executor, 'porto', 'takeaway');
  const guestOrders = (given: object = {}) => {
    const guest = { customerName: 'Sofia', customerPhone: '348', productIds: ['panissa-fritta'], isPaid: true };
    const input = { locationId: 'porto', channel: 'takeaway', ...guest, ...given };
    return house(PlaceOnlineOrderDocument, { input }).data!.placeOnlineOrder.id;
  };
  return { ...till, house, page, guestOrders };
}

it('tells how far each order is', async () => {
  const { house, page, guestOrders } = openPage();
  const [cooking, ready] = [guestOrders(), guestOrders()];
  guestOrders({ channel: 'delivery' });
  house(SetFulfillmentStateDocument, { input: { orderId: ready, locationId: 'porto', state: 'ready' } });
  await page.refresh();
  await page.readProgress();
  const { rows, progress } = page.state.get();
  expect(rows.map(({ id }) => id).toSorted()).toEqual([cooking, ready].toSorted());
  expect(rows[0]).toMatchObject({ origin: 'online', customerName: 'Sofia', paidCents: 700, totalCents: 700 });
  expect(progress).toEqual(
    new Map([
      [cooking, 'preparing'],
      [ready, 'ready'],
    ]),
  );
});

it('makes one order of a double tap, and another after the way back', () => {
  const { page } = openPage();
  page.comeToFront()();
  const ids = [page.openNew(), page.openNew()];
  expect(ids).toEqual([expect.any(String), null]);
  page.comeToFront()();
  expect(page.openNew()).toEqual(expect.any(String));
  expect(page.state.get().rows).toHaveLength(1);
});

it('sends an order to the kitchen before its time, and the cloud hears of it', async () => {
  const { db, cloud, sender, page, guestOrders } = openPage();
  const scheduledAt = new Date(Date.now() + 3 * 3_600_000).toISOString();
  const id = guestOrders({ scheduledAt });
  await page.refresh();
  expect(page.state.get().rows).toMatchObject([{ id, kitchenNotSent: true, scheduledAt }]);

  page.sendNow({ id });
  expect(page.state.get().rows).toMatchObject([{ kitchenNotSent: false, kitchenReleaseAt: null }]);
  await sendAll(sender, db);
  expect(cloud.state.orders.get(id)?.kitchenReleaseAt).toBeNull();
  expect(readItems(db, id)).toMatchObject([{ status: 'fired' }]);

  db.run(`UPDATE work_order SET status = 'closed'`);
  page.sendNow({ id });
  expect(page.state.get().notice).toBe('Questo ordine non è più aperto.');
  expect(readOrder(db, id)?.status).toBe('closed');
});

it('shows an order for later as paid as soon as it is, and ends it with the send', async () => {
  const { db, take, page, guestOrders } = openPage();
  const id = guestOrders({ isPaid: false, scheduledAt: new Date(Date.now() + 3 * 3_600_000).toISOString() });
  await page.refresh();
  take(id, 700);
  page.comeToFront()();
  expect(page.state.get().rows).toMatchObject([{ id, paidCents: 700 }]);
  page.sendNow({ id });
  expect([page.state.get().rows, readOrder(db, id)?.status]).toEqual([[], 'closed']);
});

it('learns that an order is in preparation as soon as the cloud has heard of it', async () => {
  const { db, sender, page, guestOrders } = openPage();
  const id = guestOrders({ scheduledAt: new Date(Date.now() + 3 * 3_600_000).toISOString() });
  await page.refresh();
  const leave = page.comeToFront();
  await expect.poll(() => page.state.get().progress).toEqual(new Map());
  page.sendNow({ id });
  await sendAll(sender, db);
  for (const tell of heard) tell();
  await expect.poll(() => page.state.get().progress).toEqual(new Map([[id, 'preparing']]));
  leave();
});

it('forgets an answer about the progress that comes after the operator has left', async () => {
  const answers: ((page: object) => void)[] = [];
  const executor = { execute: () => new Promise((answer) => answers.push(answer)) } as unknown as GraphqlExecutor;
  const page = new ChannelOrdersPage(openTillWithCloud().db, ENGINE, executor, 'porto', 'takeaway');
  const answer = (fulfillmentState: string) => {
    const nodes = [{ id: 'order', fulfillmentState }];
    answers.shift()!({ ordersByLocation: { hasMore: false, endCursor: null, nodes } });
    return new Promise<void>((done) => void setTimeout(done));
  };
  page.comeToFront()();
  await answer('preparing');
  expect(page.state.get().progress).toBe('loading');
  const leave = page.comeToFront();
  const again = page.readProgress();
  await answer('preparing');
  expect(page.state.get().progress).toBe('loading');
  await answer('ready');
  await again;
  expect(page.state.get().progress).toEqual(new Map([['order', 'ready']]));
  leave();
});

/** The switch of a till whose answers may get lost. */
function openSwitch() {
  const { cloud } = openTillWithCloud();
  const lost = new Set<string>();
  const loseWhenAsked = (name: string) => (answer: object) => {
    if (lost.delete(name)) throw new GraphqlRequestError('no answer');
    return answer;
  };
  const names = ['PosOnlineOrderSettings', 'PosSetOnlineOrdersPaused'];
  const executor = executorAs(cloud, 'marta', Object.fromEntries(names.map((name) => [name, loseWhenAsked(name)])));
  return { cloud, lost, orders: new OnlineOrders(executor, 'porto', 'takeaway') };
}

it.each([
  ['nothing', []],
  ['the settings', ['PosOnlineOrderSettings']],
  ['the answer to the change', ['PosSetOnlineOrdersPaused']],
])('shows that online orders are paused when %s gets lost', async (_what, names) => {
  const { lost, orders } = openSwitch();
  await orders.read();
  for (const name of names) lost.add(name);
  expect(await orders.toggle()).toBeNull();
  expect(orders.state.get()).toMatchObject({ entry: { paused: true }, isChanging: false });
});

it('leaves the switch as it was when the pause can’t be told from a failure', async () => {
  const { lost, orders } = openSwitch();
  await orders.read();
  lost.add('PosOnlineOrderSettings').add('PosSetOnlineOrdersPaused');
  expect(await orders.toggle()).toBe('Non sono riuscito a mettere in pausa o riprendere gli ordini online.');
  expect(orders.state.get().entry?.paused).toBe(false);
});
