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
import { currentLinkState } from '../../sync/link-state';
import { unsentCount } from '../../sync/outbox/queue/outbox-queries';
import { addDish, openHouse, type House } from './house-fixture';

let house: House;
let waiter: LocalDb;
let logs: unknown[] = [];

beforeAll(() => loadAtRestKey(memoryKeyStore()));
beforeEach(async () => {
  logs = []; for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation((...a) => void logs.push([new Date().toISOString(), ...a.map(String), JSON.stringify(a.at(-1))]));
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
  expect(kitchen).toEqual(['Coperto', 'Patate fritte']);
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

    mother.line.isCut = isOffline;
    doSubmitOrder(waiter, orderId);
    await tellMother();
    const heard = waiter.all<{ notice: string }>(
      `SELECT last_error AS notice FROM outbox_command WHERE rule = 'lan_print_notice'`,
    );
    expect(heard.map((row) => row.notice)).toEqual(notice === null ? [] : [notice]);
    mother.line.isCut = false;
    mother.engine.kick();
    expect(await house.until(isSent)).toBe(true);
    await house.pass(1000);
    expect(dishesOf(kitchen)).toEqual(['Patate fritte', 'Polpo e patate']);
  },
);

it.each([1, 2, 3, 4, 5, 6])('brings every dish to the kitchen once, whatever fails (evening %i)', async (seed) => {
  const { handheld, mother, kitchen } = house;
  const dice = createDice(seed);
  const ordered: string[] = [];
  const tables = ['porto-tavolo-1', 'porto-tavolo-2', 'porto-tavolo-3'];
  const orderAt = (tableId: string) => readOpenOrders(waiter, 'porto').find((order) => order.tableId === tableId)?.id;

  const deeds = [
    () => {
      const tableId = dice.oneOf(tables);
      const orderId = orderAt(tableId) ?? openTable(tableId);
      const dish = dice.oneOf(['Patate fritte', 'Polpo e patate', 'Panissa fritta', 'Condiggion']);
      addDish(waiter, orderId, dish);
      ordered.push(dish);
    },
    () => {
      const orderId = orderAt(dice.oneOf(tables));
      if (orderId) doSubmitOrder(waiter, orderId);
    },
  ];
  const troubles = [
    () => handheld.device.setFault(dice.oneOf(['out of reach', 'silent', null])),
    () => mother.device.setFault(dice.oneOf(['silent', null])),
    () => void (mother.line.isCut = dice.falls(0.5)),
    () => void (handheld.line.isCut = dice.falls(0.3)),
    () => mother.device.move(),
    async () => {
      await Promise.all([mother.stop(), house.pass(100)]);
      house.startMother();
    },
    () => house.pull(mother.db),
    () => house.sayNonsense(),
  ];
  for (let step = 0; step < 60; step++) {
    await dice.oneOf(dice.falls(0.3) ? troubles : deeds)();
    handheld.engine.kick();
    await house.pass(dice.upTo(20_000));
  }

  for (const { device, line } of [handheld, mother]) {
    device.setFault(null);
    line.isCut = false;
  }
  for (const { id } of readOpenOrders(waiter, 'porto')) doSubmitOrder(waiter, id);
  expect(await house.until(isLinked)).toBe(true);
  handheld.engine.kick();
  mother.engine.kick();
  await house.until(isSent, 300_000);
  await house.pass(2000);
  const out = (o: unknown) => process.stdout.write(JSON.stringify(o) + '\n');
  for (const [name, db] of [['M', mother.db], ['W', waiter]] as const) {
    out(name);
    for (const row of db.all(`SELECT substr(id,1,6) id, kind, state, substr(order_id,1,6) o, rule, last_error e, occurred_at t, variables v FROM outbox_command ORDER BY seq`)) out(row);
    for (const o of readOpenOrders(db, 'porto')) for (const l of readItems(db, o.id)) out([name, o.tableId, o.id.slice(0,6), l.id, l.name, l.status]);
  }
  for (const l of house.cloud.state.orderLines) out(['C', l.orderId, l.id, l.name, l.status]);
  for (const l of logs) out(l);
  expect(dishesOf(kitchen)).toEqual(ordered.toSorted());
});
