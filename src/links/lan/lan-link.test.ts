import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { createDice } from '../../../dev/soak/dice';
import { loadAtRestKey } from '../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../platform/key-store/index.node';
import type { LocalDb } from '../../store/local-db';
import { readOpenOrders } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { doSubmitOrder } from '../../sync/gestures/kitchen/submit-order';
import { HUB_OFFLINE_NOTICE } from '../../sync/gestures/kitchen/till-sheets';
import { doCreateOrder } from '../../sync/gestures/order/order-life';
import { doAddFreeItem } from '../../sync/gestures/prices/add-free-item';
import { currentLinkState } from '../../sync/link-state';
import { unsentCount } from '../../sync/outbox/queue/outbox-queries';
import { addDish, openHouse, type House } from './house-fixture';

let house: House;
let waiter: LocalDb;
let logs: unknown[] = [];

beforeAll(() => loadAtRestKey(memoryKeyStore()));
beforeEach(async () => {
  logs = []; for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation((...a) => void logs.push([new Date().toISOString().slice(11), ...a.map((x) => typeof x === 'string' ? x : JSON.stringify(x))]));
  house = await openHouse();
  waiter = house.handheld.db;
  house.startMother();
  house.startHandheld();
});
afterEach(() => house.stop());

const isLinked = () => currentLinkState() === 'mother';
const isSent = () => unsentCount(house.mother.db) + unsentCount(waiter) === 0;
const dishesOf = (names: readonly string[]) => names.filter((name) => name !== 'Coperto').toSorted();

const openTable = (tableId: string) =>
  doCreateOrder(waiter, { locationId: 'porto', tableId, channel: 'dine_in', people: 2 });

async function tellMother(): Promise<void> {
  house.handheld.engine.kick();
  expect(await house.until(() => unsentCount(waiter) === 0)).toBe(true);
}

it('brings a waiter’s dishes to the kitchen and everybody’s orders together', async () => {
  const { mother, kitchen, cloud } = house;
  expect(await house.until(isLinked)).toBe(true);
  const orderId = openTable('porto-tavolo-1');
  addDish(waiter, orderId, 'Patate fritte');
  doSubmitOrder(waiter, orderId);
  await tellMother();
  expect(await house.until(isSent)).toBe(true);
  await house.pass(1000);
  expect(kitchen).toEqual(['Coperto', 'Coperto', 'Patate fritte']);
  for (const l of logs) process.stdout.write('@@ ' + JSON.stringify(l) + '\n');
  for (const db of [mother.db, waiter]) process.stdout.write('@@ ' + JSON.stringify(readItems(db, orderId).map((i) => [i.id.slice(0, 6), i.name, i.status, i.quantity])) + '\n');
  const linesIn = (db: LocalDb) => readItems(db, orderId).map(({ id, status }) => [id, status]);
  expect(linesIn(waiter)).toEqual(linesIn(mother.db));
  expect([...cloud.state.orderLines].filter((line) => line.status === 'fired')).toHaveLength(2);
});

it.each([
  ['at once', false, null],
  ['when the internet is back, and says so', true, HUB_OFFLINE_NOTICE],
])(
  'leaves a send with a dish that the mother till hasn’t heard of to the hub, %s',
  async (_when, isOffline, notice) => {
    const { handheld, mother, kitchen } = house;
    expect(await house.until(isLinked)).toBe(true);
    const orderId = openTable('porto-tavolo-1');
    addDish(waiter, orderId, 'Patate fritte');
    await tellMother();
    expect(await house.until(isSent)).toBe(true);
    handheld.device.setFault('out of reach');
    expect(await house.until(() => !isLinked())).toBe(true);
    addDish(waiter, orderId, 'Polpo e patate');
    await tellMother();
    handheld.device.setFault(null);
    expect(await house.until(isLinked)).toBe(true);

    house.cutInternet(isOffline);
    doSubmitOrder(waiter, orderId);
    await tellMother();
    const heard = waiter.all<{ notice: string }>(
      `SELECT last_error AS notice FROM outbox_command WHERE rule = 'lan_print_notice'`,
    );
    expect(heard.map((row) => row.notice)).toEqual(notice === null ? [] : [notice]);
    house.cutInternet(false);
    mother.engine.kick();
    expect(await house.until(isSent)).toBe(true);
    await house.pass(1000);
    expect(dishesOf(kitchen)).toEqual(['Patate fritte', 'Polpo e patate']);
  },
);

it.each(Array.from({ length: 40 }, (_, n) => n + 1))(
  'brings every dish to the kitchen once, whatever fails (evening %i)',
  async (seed) => {
    const { handheld, mother, kitchen } = house;
    const dice = createDice(seed);
    const ordered: string[] = [];
    const tables = ['porto-tavolo-1', 'porto-tavolo-2', 'porto-tavolo-3'];
    const orderAt = (tableId: string) => readOpenOrders(waiter, 'porto').find((order) => order.tableId === tableId)?.id;

    const deeds = [
      () => {
        const tableId = dice.oneOf(tables);
        const orderId = orderAt(tableId) ?? openTable(tableId);
        const name = `Piatto ${ordered.length + 1}`;
      doAddFreeItem(waiter, { orderId, name, unitPriceCents: 900, vatRateBasisPoints: 1000, quantity: 1 });
      ordered.push(name);
      },
      () => {
        const orderId = orderAt(dice.oneOf(tables));
        if (orderId) doSubmitOrder(waiter, orderId);
      },
    ];
    const troubles = [
      () => handheld.device.setFault(dice.oneOf(['out of reach', 'silent', null])),
      () => mother.device.setFault(dice.oneOf(['silent', null])),
      () => house.cutInternet(dice.falls(0.5)),
      () => mother.device.move(),
      async () => {
        await Promise.all([mother.stop(), house.pass(100)]);
        house.startMother();
      },
        () => house.sayNonsense(),
    ];
    for (let step = 0; step < 60; step++) {
      await dice.oneOf(dice.falls(0.3) ? troubles : deeds)();
      handheld.engine.kick();
      await house.pass(dice.upTo(20_000));
    }

    for (const { device } of [handheld, mother]) device.setFault(null);
    house.cutInternet(false);
    expect(await house.until(isLinked)).toBe(true);
    handheld.engine.kick();
    await house.until(isSent, 300_000);
      await house.pass(1000);
    for (const { id } of readOpenOrders(waiter, 'porto')) doSubmitOrder(waiter, id);
    handheld.engine.kick();
    mother.engine.kick();
    expect(await house.until(isSent, 300_000)).toBe(true);
    await house.pass(2000);
    const out = (o: unknown) => process.stdout.write('@@ ' + JSON.stringify(o) + '\n');
  for (const [name, db] of [['M', mother.db], ['W', waiter]] as const) {
    for (const row of db.all(`SELECT substr(id,1,6) id, kind, state, substr(order_id,1,6) o, rule, last_error e, substr(occurred_at, 12, 12) t, variables v FROM outbox_command ORDER BY seq`)) out([name, row]);
  }
  for (const l of house.cloud.state.orderLines) out(['C', l.orderId.slice(0, 6), l.id.slice(0, 6), l.name, l.status]);
  for (const l of logs) out(l);
  out(['LOST', ordered.filter((d) => !kitchen.includes(d))]);
  out(['TWICE', kitchen.filter((d, i) => d !== 'Coperto' && kitchen.indexOf(d) !== i)]);
  expect(dishesOf(kitchen)).toEqual(ordered.toSorted());
  },
);
