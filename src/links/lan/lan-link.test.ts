/*
 * Plays out evenings in a restaurant where a waiter's handheld, a mother till, a kitchen and a
 * cloud talk to each other while links, disks and devices fail. Gestures write to the waiter's or
 * the mother till's database, the engines carry them on over the local link or the internet, and
 * the checks compare both databases, the cloud's state and the list of what the kitchen printed. A
 * fresh house stands behind each test, shared through two module variables. Time moves on through
 * house.pass and house.until, so the order of fault, gesture and wait is what makes a scenario;
 * most begin by waiting for the link.
 */
import { afterEach, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { executorAs } from '../../../dev/cloud/executor-as';
import { createDice } from '../../../dev/soak/clockwork/dice';
import { loadAtRestKey } from '../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../platform/key-store/index.node';
import { catalogSyncBusy } from '../../store/catalogue/catalogue-lock';
import { takeInNews } from '../../store/catalogue/cloud-news';
import { syncCatalog } from '../../store/catalogue/download/sync-catalog';
import { readProducts } from '../../store/catalogue/readers/products';
import type { LocalDb } from '../../store/local-db';
import { DiskError } from '../../store/db/disk-error';
import { readOpenOrders, readOrder } from '../../store/orders/work-order';
import { readItem, readItems } from '../../store/orders/work-order-item';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { writeSetting } from '../../store/settings/settings';
import { doCreateLiteCustomer } from '../../sync/gestures/customers/lite-customer';
import { doSetOrderPickup } from '../../sync/gestures/fulfilment/order-customer';
import { doSubmitOrder } from '../../sync/gestures/kitchen/submit-order';
import { HUB_OFFLINE_NOTICE } from '../../sync/gestures/kitchen/till-sheets';
import { doUpdateItemQuantity } from '../../sync/gestures/lines/item-quantity';
import { doRemoveOrderItem } from '../../sync/gestures/lines/remove-item';
import { doCancelOrder, doCloseOrder, doCreateOrder } from '../../sync/gestures/order/order-life';
import { doMoveOrderToTable } from '../../sync/gestures/order/table-and-covers';
import { doAddFreeItem } from '../../sync/gestures/prices/add-free-item';
import { keepUpWithCloud } from '../../sync/line/catch-up';
import { currentLinkState } from '../../sync/link-state';
import { withSigner } from '../../sync/outbox/queue/enqueue';
import { flaggedCommands, unsentCount } from '../../sync/outbox/queue/outbox-queries';
import { keepOrdersPulled } from '../../sync/pull/use-open-orders-pull';
import { discardFlaggedGesture } from '../../sync/send/discards/discard-flagged';
import { NO_TROUBLES, toldBy, troubleBoard } from '../troubles/trouble-board';
import { readMotherAddress, writeMotherAddress } from './handheld/mother-address';
import { addDish, openHouse, type House } from './house-fixture';
import { coverOf } from './mother/adoption/new-order';
import { LAN_PORT } from './mother/mother-server';
import { readLanKeys } from './wire/lan-keys';

/**
 * Both are assigned anew in beforeEach, so a test must read them when it runs and not while the
 * cases are being declared. This is why the it.each tables below hold functions instead of order
 * ids.
 */
let house: House;
let waiter: LocalDb;

// Runs once for the file and ahead of the first openHouse; the key comes from a store in memory.
beforeAll(() => loadAtRestKey(memoryKeyStore()));
beforeEach(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  house = await openHouse();
  // The waiter is the handheld's own database. Writing a gesture into it puts the gesture in that
  // device's outbox, while house.mother.db stands for the other side.
  waiter = house.handheld.db;
  house.startMother();
  house.startHandheld();
});
afterEach(() => house.stop());

/**
 * Takes no database, so it can still be asked while a test has a database throw.
 */
const isLinked = () => currentLinkState() === 'mother';
/**
 * Both outboxes have to be empty. A gesture that the handheld has handed over may still wait in
 * the mother till's outbox, and then the sum isn't zero yet.
 */
const isSent = () => unsentCount(house.mother.db) + unsentCount(waiter) === 0;
/**
 * Leaves out the cover charge and sorts, so the order of printing doesn't matter. Duplicates stay
 * in, which is how a dish that was printed twice shows up in the comparisons below.
 */
const dishesOf = (names: readonly string[]) => names.filter((name) => name !== 'Coperto').toSorted();

/**
 * Seats two guests, hence the two entries of "Coperto" that the kitchen gets for such a table.
 */
const openTable = (tableId: string) =>
  doCreateOrder(waiter, { locationId: 'porto', tableId, channel: 'dine_in', people: 2 });

async function tellMother(): Promise<void> {
  // Waits just for the waiter's outbox to empty. With the link down or the mother till stopped,
  // the same call passes once the cloud has taken the gestures, so on its own it doesn't prove
  // that she heard them; tests that care look into her database or the kitchen.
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
  // The kitchen list has an entry per portion: two covers and one plate of chips make three. The
  // cloud counts lines instead, so the same order has two fired lines there, the cover being one
  // line for two guests.
  expect(kitchen).toEqual(['Coperto', 'Coperto', 'Patate fritte']);
  const linesIn = (db: LocalDb) => readItems(db, orderId).map(({ id, status }) => [id, status]);
  // The result is left unchecked on purpose of the next line: if the two sides never agree,
  // toEqual shows where they differ, which a bare false would not.
  await house.until(() => linesIn(waiter).join() === linesIn(mother.db).join());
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
    // Has to come before the second dish. The handheld then goes out of reach, so the dish leaves
    // its outbox by way of the cloud, and the mother till is left with an order that lacks it.
    house.deafenMother();
    handheld.device.setFault('out of reach');
    expect(await house.until(() => !isLinked())).toBe(true);
    addDish(waiter, orderId, 'Polpo e patate');
    await tellMother();
    handheld.device.setFault(null);
    expect(await house.until(isLinked)).toBe(true);

    // From here on the two cases differ: either the hub can be reached at once, or the send has to
    // wait for line and cloud while the waiter is told so.
    house.cutInternet(isOffline);
    doSubmitOrder(waiter, orderId);
    await tellMother();
    // The notice for the waiter is kept as a row of the outbox, with its text in last_error. With
    // the internet up there must be no such row at all, which is the empty list below.
    const heard = waiter.all<{ notice: string }>(
      `SELECT last_error AS notice FROM outbox_command WHERE rule = 'lan_print_notice'`,
    );
    expect(heard.map((row) => row.notice)).toEqual(notice === null ? [] : [notice]);
    house.cutInternet(false);
    mother.engine.kick();
    expect(await house.until(isSent)).toBe(true);
    // until returns at the first moment its condition holds. This further wait gives a second
    // print of the same dish the time to turn up, and the check after it would then see it twice.
    await house.pass(1000);
    expect(dishesOf(kitchen)).toEqual(['Patate fritte', 'Polpo e patate']);
  },
);

it('cooks without the internet what a waiter ordered out of reach, at a table that the till has opened too', async () => {
  const { mother, handheld, kitchen } = house;
  expect(await house.until(isLinked)).toBe(true);
  house.cutInternet(true);
  handheld.device.setFault('out of reach');
  expect(await house.until(() => !isLinked())).toBe(true);
  // Opens the same table in whichever database it is given, with that side's own cover. Called
  // once for the till and once for the waiter while they can't hear each other, it yields two
  // orders for one table.
  const open = (db: LocalDb) =>
    doCreateOrder(db, {
      locationId: 'porto',
      tableId: 'porto-tavolo-1',
      channel: 'dine_in',
      people: 2,
      cover: coverOf(db, 'porto'),
    });
  const orderId = open(mother.db);
  const atTable = open(waiter);
  addDish(waiter, atTable, 'Patate fritte');
  doSubmitOrder(waiter, atTable);
  handheld.device.setFault(null);
  await tellMother();
  // Two covers and not four: the orders of two guests each have become one, and its cover counts
  // once.
  expect(kitchen).toEqual(['Coperto', 'Coperto', 'Patate fritte']);
  // Looks in both databases under the till's order id. The waiter's dish was added under the other
  // id, so equal lines here mean that his order has merged into hers.
  const linesIn = (db: LocalDb) => readItems(db, orderId).map(({ id, status }) => [id, status]);
  await house.until(() => linesIn(waiter).join() === linesIn(mother.db).join());
  expect(linesIn(waiter)).toEqual(linesIn(mother.db));
});

it('does at once what was approved by somebody whose session is over, and tells the cloud of it later', async () => {
  const { mother, kitchen, cloud } = house;
  expect(await house.until(isLinked)).toBe(true);
  const orderId = openTable('porto-tavolo-1');
  const chips = addDish(waiter, orderId, 'Patate fritte');
  doSubmitOrder(waiter, orderId);
  await tellMother();
  expect(await house.until(isSent)).toBe(true);
  house.cutInternet(true);
  // The internet is already cut, so the removal signed by somebody else has to be accepted by the
  // mother till without asking the cloud.
  withSigner('luca', () => doRemoveOrderItem(waiter, { orderId, itemId: chips }));
  const octopus = addDish(waiter, orderId, 'Polpo e patate');
  doSubmitOrder(waiter, orderId);
  await tellMother();
  // The chips were printed before they were taken off, and the list keeps what was printed. What
  // matters here is that the octopus has come through behind the removal, with the cloud still
  // away.
  expect(dishesOf(kitchen)).toEqual(['Patate fritte', 'Polpo e patate']);
  house.cutInternet(false);
  mother.engine.kick();
  // Once the cloud has both outboxes' gestures it must agree with what was done in the house:
  // chips deleted, octopus fired.
  expect(await house.until(isSent)).toBe(true);
  expect([chips, octopus].map((id) => cloud.state.orderLines.get(id)!.status)).toEqual(['deleted', 'fired']);
});

describe('while the cloud doesn’t answer what only it can do', () => {
  // The name without a customer id. The second table adds the id of a customer that was created
  // moments before, so the cloud has to learn of the customer as well.
  const named = { customerName: 'Rossi', customerPhone: null, scheduledAt: null };
  const order = (orderId: string) => {
    for (const name of ['Patate fritte', 'Polpo e patate']) addDish(waiter, orderId, name);
    doSubmitOrder(waiter, orderId);
    house.handheld.engine.kick();
  };

  // The functions choose from the three tables set up in the test: the first has a guest by name
  // alone, the second a new customer with an id. The first case ignores them and opens a fourth
  // table, after the guests' gestures are already stuck.
  it.each([
    ['a table', () => openTable('porto-tavolo-4')],
    ['a guest whose name it lacks', ([orderId]: string[]) => orderId!],
    ['a guest who is new', ([, orderId]: string[]) => orderId!],
  ])('the dishes of %s reach the kitchen', async (_which, orderFor) => {
    expect(await house.until(isLinked)).toBe(true);
    // map also hands over the index and the array; openTable takes one parameter, so they have no
    // effect.
    const tables = ['porto-tavolo-1', 'porto-tavolo-2', 'porto-tavolo-3'].map(openTable);
    await tellMother();
    expect(await house.until(isSent)).toBe(true);
    house.cutInternet(true, 10_000);
    const guest = { firstName: null, lastName: 'Rossi', companyName: null, phone: null };
    const { customerId } = doCreateLiteCustomer(waiter, { locationId: 'porto', ...guest });
    for (const [index, orderId] of tables.entries()) {
      // Spreading false adds nothing to an object, so the customer id is there for index 1 alone.
      doSetOrderPickup(waiter, { orderId, locationId: 'porto', ...named, ...(index === 1 && { customerId }) });
    }
    house.handheld.engine.kick();
    // Lets a long time go by with the guests' gestures unanswered before anybody orders, so the
    // dishes have to get past gestures that are already waiting.
    await house.pass(60_000);
    order(orderFor(tables));
    expect(await house.until(() => dishesOf(house.kitchen).length === 2, 11_000)).toBe(true);
    // A colleague's dish makes the mother till tell the handheld about the first order again. That
    // the name survives this matters, as the cloud has not been able to take it yet.
    const colleagues = addDish(house.mother.db, tables[0]!, 'Insalata verde');
    expect(await house.until(() => readItem(waiter, colleagues) !== null)).toBe(true);
    expect(readOrder(waiter, tables[0]!)).toMatchObject({ customerName: 'Rossi' });
    house.cutInternet(false);
    expect(await house.until(isSent)).toBe(true);
    // The names were held up, not dropped: with the internet back the cloud has them for all three
    // tables, including the third, on which nobody ordered.
    for (const id of tables) expect(house.cloud.state.orders.get(id)).toMatchObject({ customerName: 'Rossi' });
  });
});

it('leaves a mother till that hangs for the cloud before the cooks wonder', async () => {
  const { handheld, mother, kitchen } = house;
  expect(await house.until(isLinked)).toBe(true);
  const orderId = openTable('porto-tavolo-1');
  addDish(waiter, orderId, 'Patate fritte');
  await tellMother();
  expect(await house.until(isSent)).toBe(true);
  // The table and the dish are known everywhere by now; what the hanging till holds up is the
  // sending to the kitchen. The limit below covers both giving up on her and the way through the
  // cloud.
  mother.device.setFault('silent');
  doSubmitOrder(waiter, orderId);
  handheld.engine.kick();
  expect(await house.until(() => kitchen.length > 0, 8000)).toBe(true);
  expect(dishesOf(kitchen)).toEqual(['Patate fritte']);
});

it('tells a waiter why nothing prints, for as long as that is so', async () => {
  const { handheld } = house;
  expect(await house.until(isLinked)).toBe(true);
  const paused = { terminalId: 'porto-cassa-1', label: 'Stampa in pausa', text: 'la stampa è in pausa' };
  // The pause comes first, so that null is a real change: the handheld has to take the notice away
  // again and doesn't pass merely by starting without one.
  for (const standstill of [paused, null]) {
    house.standStill(standstill);
    // Compared by content, since the handheld's value need not be the same object as the one given
    // to the house.
    expect(await house.until(() => JSON.stringify(handheld.standstill) === JSON.stringify(standstill))).toBe(true);
  }
});

it('tells a waiter of what is wrong with an order', async () => {
  const trouble = { kind: 'lateDishes', id: 'late', orderId: 'gone', guest: 'Tavolo 4', amountCents: 260 } as const;
  troubleBoard().patch({ known: [{ ...trouble, what: '2 Caffè', why: null, concerns: null }] });
  // The board is shared by the whole module and outlives the house, so a trouble left on it would
  // still be there for the tests that follow.
  onTestFinished(() => troubleBoard().set(NO_TROUBLES));
  // The longer limit includes the time for linking, as this test doesn't wait for the link
  // beforehand.
  expect(await house.until(() => toldBy('mother').length === 1, 10_000)).toBe(true);
});

it('goes on showing a dish that the mother till has yet to read', async () => {
  const { handheld } = house;
  expect(await house.until(isLinked)).toBe(true);
  const orderId = openTable('porto-tavolo-1');
  await tellMother();
  expect(await house.until(isSent)).toBe(true);
  // Deaf first, then out of reach: the dish gets out of the handheld's outbox without the mother
  // till learning of it. Her account of the order therefore lacks a dish that the waiter no longer
  // has waiting to be sent.
  house.deafenMother();
  handheld.device.setFault('out of reach');
  expect(await house.until(() => !isLinked())).toBe(true);
  await house.pass(4000);
  const dishId = addDish(waiter, orderId, 'Polpo e patate');
  await tellMother();
  handheld.device.setFault(null);
  expect(await house.until(isLinked)).toBe(true);
  // Leaves time for her account to arrive after linking. Taking it over as it stands would remove
  // the dish from the waiter's screen.
  await house.pass(500);
  expect(readItems(waiter, orderId).map(({ id }) => id)).toContain(dishId);
});

it('brings what the mother till took to the cloud when she is gone', async () => {
  const { handheld, mother, kitchen, cloud } = house;
  expect(await house.until(isLinked)).toBe(true);
  const orderId = openTable('porto-tavolo-1');
  await tellMother();
  expect(await house.until(isSent)).toBe(true);

  house.cutInternet(true);
  const dishId = addDish(waiter, orderId, 'Patate fritte');
  // A quantity of three makes repeats visible: a change applied twice or a second print would not
  // end at three portions and a quantity of 3.
  doUpdateItemQuantity(waiter, dishId, 3);
  await tellMother();
  // She prints, and dies before she can say so.
  vi.spyOn(kitchen, 'push').mockImplementationOnce((...dishes) => {
    mother.device.setFault('silent');
    return Array.prototype.push.apply(kitchen, dishes);
  });
  doSubmitOrder(waiter, orderId);
  handheld.engine.kick();
  expect(await house.until(() => kitchen.length > 0)).toBe(true);
  // Her engine stops before the internet returns. What she took stays in her outbox, and the cloud
  // can hear of the dish from the handheld alone.
  mother.engine.stop();
  await Promise.all([mother.stop(), house.pass(100)]);

  house.cutInternet(false);
  // The mother till is stopped, so this empties the outbox towards the cloud. The line must arrive
  // there complete, with its later quantity and its sending to the kitchen.
  await tellMother();
  expect(cloud.state.orderLines.get(dishId)).toMatchObject({ status: 'fired', quantity: 3 });
  // She now reports the same gestures that the handheld has already brought. The cloud must
  // recognise them: the quantity stays 3, and the kitchen stays at three portions.
  mother.engine.start();
  expect(await house.until(isSent)).toBe(true);
  await house.pass(1000);
  expect(dishesOf(kitchen)).toEqual(Array(3).fill('Patate fritte'));
  expect(cloud.state.orderLines.get(dishId)).toMatchObject({ status: 'fired', quantity: 3 });
});

it('closes a table whose guests paid while the handheld was out of reach', async () => {
  const { handheld, mother, kitchen } = house;
  expect(await house.until(isLinked)).toBe(true);
  // Stays cut until the end, so the closing can reach the waiter through the mother till alone.
  house.cutInternet(true);
  const orderId = openTable('porto-tavolo-1');
  addDish(waiter, orderId, 'Patate fritte');
  doSubmitOrder(waiter, orderId);
  await tellMother();
  handheld.device.setFault('out of reach');
  expect(await house.until(() => !isLinked())).toBe(true);
  doCloseOrder(mother.db, orderId);
  handheld.device.setFault(null);
  expect(await house.until(isLinked)).toBe(true);
  expect(await house.until(() => readOrder(waiter, orderId)?.status === 'closed', 5000)).toBe(true);
  // Checked on her side too: nothing that the handheld brings after linking may open the order
  // again.
  expect(readOpenOrders(mother.db, 'porto')).toEqual([]);
  expect(dishesOf(kitchen)).toEqual(['Patate fritte']);
});

describe('when a mother till never comes back', () => {
  // Stops the engine first, because this also turns the internet back on: a running engine would
  // send the cloud what she alone had taken, and the tests are about that being lost. A caller
  // that needs the internet cut afterwards has to cut it again.
  const die = async () => {
    house.mother.engine.stop();
    await Promise.all([house.mother.stop(), house.pass(100)]);
    house.cutInternet(false);
  };
  /** Another device has her place. */
  function forgetAll(db: LocalDb): void {
    // Empties orders, outbox and the record of prints while leaving settings and catalogue in
    // place, so the same database can play a newcomer. What she hadn't told the cloud is gone with
    // it, and so is her memory of what was printed. The kitchen list is outside the database and
    // keeps counting.
    for (const table of ['work_order_item', 'work_order', 'server_order_snapshot', 'outbox_command', 'printed_command'])
      db.run(`DELETE FROM ${table}`);
  }
  // Gives undefined for a line that the cloud has never had.
  const inCloud = (id: string) => house.cloud.state.orderLines.get(id)?.status;

  it('opens the table in the cloud that only she knew', async () => {
    expect(await house.until(isLinked)).toBe(true);
    // Cut before the table is opened, so the cloud knows neither the order nor its dishes when she
    // dies.
    house.cutInternet(true);
    const orderId = openTable('porto-tavolo-1');
    const cookedId = addDish(waiter, orderId, 'Patate fritte');
    doSubmitOrder(waiter, orderId);
    // Added after the send: she has taken it, but it isn't in the kitchen yet. With the dish
    // before it and the one after her death, the test has a dish in each state: printed, taken,
    // and unknown to her.
    const unsentId = addDish(waiter, orderId, 'Polpo e patate');
    await tellMother();
    await die();
    const laterId = addDish(waiter, orderId, 'Insalata verde');
    doSubmitOrder(waiter, orderId);
    house.handheld.engine.kick();
    await house.pass(60_000);
    await tellMother();
    // The second submit fires the two dishes that were waiting; the first must arrive as fired
    // without being printed a second time, which the list below checks.
    expect([cookedId, unsentId, laterId].map(inCloud)).toEqual(['fired', 'fired', 'fired']);
    await house.pass(2000);
    expect(dishesOf(house.kitchen)).toEqual(['Insalata verde', 'Patate fritte', 'Polpo e patate']);
  });

  it('tells the device that takes her place, without the cloud', async () => {
    const { mother, kitchen } = house;
    expect(await house.until(isLinked)).toBe(true);
    house.cutInternet(true);
    const orderId = openTable('porto-tavolo-1');
    const cookedId = addDish(waiter, orderId, 'Patate fritte');
    doSubmitOrder(waiter, orderId);
    await tellMother();
    await Promise.all([mother.stop(), house.pass(100)]);
    // Between stopping and starting, so the newcomer begins empty. The internet is still cut, and
    // the handheld is the one place it can learn the order from.
    forgetAll(mother.db);
    house.startMother();
    expect(await house.until(isLinked)).toBe(true);
    await house.pass(5000);
    const laterId = addDish(waiter, orderId, 'Insalata verde');
    doSubmitOrder(waiter, orderId);
    await tellMother();
    // The chips stand here once although the newcomer has no record of printing them. It has to
    // learn from the handheld that they are done, and cook just the salad.
    expect(dishesOf(kitchen)).toEqual(['Insalata verde', 'Patate fritte']);
    house.cutInternet(false);
    mother.engine.kick();
    expect(await house.until(isSent)).toBe(true);
    await house.pass(1000);
    expect([cookedId, laterId].map(inCloud)).toEqual(['fired', 'fired']);
    expect(dishesOf(kitchen)).toEqual(['Insalata verde', 'Patate fritte']);
  });

  it('has the device in her place cook a dish that she took and that was sent to the kitchen without her', async () => {
    const { mother, kitchen } = house;
    expect(await house.until(isLinked)).toBe(true);
    const orderId = openTable('porto-tavolo-1');
    await tellMother();
    expect(await house.until(isSent)).toBe(true);
    house.cutInternet(true);
    const dishId = addDish(waiter, orderId, 'Patate fritte');
    await tellMother();
    await die();
    forgetAll(mother.db);
    // Needs the internet that die has just turned on: the newcomer gets the order from the cloud,
    // which has the table but not the dish. The internet is cut again after this wait, not before.
    expect(await house.until(() => readOrder(mother.db, orderId) !== null)).toBe(true);
    house.cutInternet(true);
    // Sent while no mother till is listening and the cloud is away. Once she starts, the handheld
    // has to bring both the dish and the sending.
    doSubmitOrder(waiter, orderId);
    house.handheld.engine.kick();
    await house.pass(1000);
    house.startMother();
    expect(await house.until(() => dishesOf(kitchen).length > 0)).toBe(true);
    house.cutInternet(false);
    // die stopped the engine, and startMother above was followed by waiting on the kitchen alone;
    // the cloud can't be told before the engine runs again.
    mother.engine.start();
    expect(await house.until(isSent)).toBe(true);
    await house.pass(1000);
    expect([dishesOf(kitchen), inCloud(dishId)]).toEqual([['Patate fritte'], 'fired']);
  });

  it.each([
    ['that it lacks, and brings it onto the bill', false, false],
    ['that the cooks have already, and has nobody cook it again', true, false],
    ['that was taken off, and leaves it off', true, true],
  ])('tells the device in her place of a dish %s', async (_what, isKnown, isOff) => {
    const { mother, kitchen, cloud } = house;
    expect(await house.until(isLinked)).toBe(true);
    const orderId = openTable('porto-tavolo-1');
    await tellMother();
    expect(await house.until(isSent)).toBe(true);
    // Decides whether the cloud learns of the dish itself. In the first case it is cut here, so
    // the dish is lost with the old till; in the other two the cloud has it.
    house.cutInternet(!isKnown);
    const dishId = addDish(waiter, orderId, 'Patate fritte');
    await tellMother();
    if (isKnown) expect(await house.until(isSent)).toBe(true);
    // Decides whether the cloud learns that the dish was sent to the kitchen. In the second case
    // it knows the dish but not the sending, so the newcomer finds it unsent although the cooks
    // have had it.
    house.cutInternet(!isOff);
    doSubmitOrder(waiter, orderId);
    await tellMother();
    // Before the removal, so the handheld doesn't hear of it and still believes in the dish when
    // it meets the newcomer.
    house.handheld.device.setFault('out of reach');
    if (isOff) {
      expect(await house.until(isSent)).toBe(true);
      doRemoveOrderItem(mother.db, { orderId, itemId: dishId });
      mother.engine.kick();
      expect(await house.until(isSent)).toBe(true);
    }
    await Promise.all([mother.stop(), house.pass(100)]);
    forgetAll(mother.db);
    house.cutInternet(false);
    expect(await house.until(() => readOrder(mother.db, orderId) !== null)).toBe(true);
    house.startMother();
    house.handheld.device.setFault(null);
    expect(await house.until(isLinked)).toBe(true);
    await house.pass(10_000);
    expect(await house.until(isSent)).toBe(true);
    await house.pass(5000);
    const status = isOff ? 'deleted' : 'fired';
    expect(cloud.state.orderLines.get(dishId)?.status).toBe(status);
    // A side that has no such line counts as deleted, which suits the third case. In the other two
    // the expected status is fired, so a missing line fails the check as it should.
    for (const { db } of [mother, house.handheld]) expect(readItem(db, dishId)?.status ?? 'deleted').toBe(status);
    // One portion in all three cases: it was printed before the old till went, and neither telling
    // the newcomer nor taking the dish off may change that.
    expect(dishesOf(kitchen)).toEqual(['Patate fritte']);
  });

  it('seats new guests where the device in her place still has those who moved away', async () => {
    const { mother } = house;
    expect(await house.until(isLinked)).toBe(true);
    const moved = openTable('porto-tavolo-1');
    await tellMother();
    expect(await house.until(isSent)).toBe(true);
    house.cutInternet(true);
    // The cloud doesn't hear of the move. It still has the first guests at table 1, and that is
    // what the newcomer will read from it.
    doMoveOrderToTable(waiter, { orderId: moved, tableId: 'porto-tavolo-2' });
    const seated = openTable('porto-tavolo-1');
    const dishId = addDish(waiter, seated, 'Patate fritte');
    await tellMother();
    await Promise.all([mother.stop(), house.pass(100)]);
    forgetAll(mother.db);
    house.cutInternet(false);
    // Makes sure that the newcomer has the outdated order before it meets the handheld; with the
    // internet cut again, the handheld alone can put it right.
    expect(await house.until(() => readOrder(mother.db, moved) !== null)).toBe(true);
    house.cutInternet(true);
    house.startMother();
    expect(await house.until(isLinked)).toBe(true);
    await house.pass(10_000);
    for (const { db } of [mother, house.handheld]) {
      // Two orders at one table can become one, as an earlier test shows. The move has to take
      // effect before the new guests are seated, or their dish could end up on the bill of those
      // who left.
      expect([moved, seated].map((id) => readOrder(db, id)?.tableId)).toEqual(['porto-tavolo-2', 'porto-tavolo-1']);
      expect(readItem(db, dishId)?.orderId).toBe(seated);
    }
  });

  it('brings the dishes onto the bill that only she knew, though nobody orders any more', async () => {
    const { handheld, cloud, kitchen } = house;
    expect(await house.until(isLinked)).toBe(true);
    const orderId = openTable('porto-tavolo-1');
    await tellMother();
    expect(await house.until(isSent)).toBe(true);
    house.cutInternet(true);
    const dishId = addDish(waiter, orderId, 'Patate fritte');
    doUpdateItemQuantity(waiter, dishId, 2);
    doSubmitOrder(waiter, orderId);
    await tellMother();
    await die();
    // Thirty-one minutes back, just past the half hour. Changing the stored time spares the house
    // from living through it.
    const halfAnHourAgo = new Date(Date.now() - 31 * 60_000).toISOString();
    waiter.run('UPDATE outbox_command SET updated_at = ?', [halfAnHourAgo]);
    // No gesture and no kick follows, so the pulling of open orders has to be what gets the
    // handheld to bring the missing dish to the cloud.
    const stop = keepOrdersPulled(executorAs(cloud, 'marta'), waiter, handheld.engine, 'porto', async () => {});
    expect(await house.until(() => inCloud(dishId) === 'fired')).toBe(true);
    stop();
    expect(cloud.state.orderLines.get(dishId)).toMatchObject({ quantity: 2 });
    house.mother.engine.start();
    // Her own outbox still holds the dish, its quantity and the sending. After she has reported
    // them the quantity must still be 2, and the kitchen must have two portions, not four.
    expect(await house.until(isSent)).toBe(true);
    await house.pass(1000);
    expect(cloud.state.orderLines.get(dishId)).toMatchObject({ quantity: 2 });
    expect(dishesOf(kitchen)).toEqual(['Patate fritte', 'Patate fritte']);
  });
});

it('goes on showing what the mother till took and has yet to tell the cloud when she is gone', async () => {
  const { mother, kitchen } = house;
  expect(await house.until(isLinked)).toBe(true);
  const orderId = openTable('porto-tavolo-1');
  addDish(waiter, orderId, 'Patate fritte');
  const unwantedId = addDish(waiter, orderId, 'Patate fritte');
  await tellMother();
  expect(await house.until(isSent)).toBe(true);

  house.cutInternet(true);
  doRemoveOrderItem(waiter, { orderId, itemId: unwantedId });
  addDish(waiter, orderId, 'Polpo e patate');
  doSubmitOrder(waiter, orderId);
  await tellMother();
  // After the send, so this plate stays new while the mother till has it. That makes four dishes
  // in three states to keep on show.
  addDish(waiter, orderId, 'Patate fritte');
  await tellMother();
  mother.engine.stop();
  await Promise.all([mother.stop(), house.pass(100)]);
  house.cutInternet(false);

  // The cover keeps its bare name, so that dishesOf can still recognise it and leave it out; the
  // others carry their status.
  const dishes = () =>
    dishesOf(readItems(waiter, orderId).map(({ name, status }) => (name === 'Coperto' ? name : `${name} ${status}`)));
  const shown = ['Patate fritte deleted', 'Patate fritte fired', 'Patate fritte new', 'Polpo e patate fired'];
  expect(dishes()).toEqual(shown);
  // The cloud still has the two plates of chips as they were before the internet was cut, neither
  // removed nor sent, and knows nothing of the other two dishes. Reading its order must not undo
  // what the waiter sees.
  await house.readOrder(orderId);
  expect(dishes()).toEqual(shown);
  doSubmitOrder(waiter, orderId);
  await tellMother();
  expect(dishes()).not.toContain('Patate fritte new');
  expect(waiter.all('SELECT * FROM divergence')).toEqual([]);
  mother.engine.start();
  house.startMother();
  expect(await house.until(() => isLinked() && isSent())).toBe(true);
  await house.pass(2000);
  // Of three plates of chips two were cooked, the first and the last. The one that was taken off
  // before the send must not appear, even after the mother till is back with her own report.
  expect(dishesOf(kitchen)).toEqual(['Patate fritte', 'Patate fritte', 'Polpo e patate']);
});

it('lets a handheld hear from its mother till that the cloud has something new, at once', async () => {
  const { mother, handheld, cloud } = house;
  const executor = executorAs(cloud, 'marta');
  // A spy, as the count of calls is how the test sees that news has arrived; the ten seconds
  // before any news must leave it at zero.
  const renewRights = vi.fn(async () => false);
  const resumePrintJobs = async () => ({ ok: true });
  const services = { executor, resumePrintJobs, renewRights, hearsNews: false };
  const stop = keepUpWithCloud(waiter, handheld.engine, 'porto', services);
  expect(await house.until(isLinked)).toBe(true);
  await house.pass(10_000);
  expect(renewRights).not.toHaveBeenCalled();

  // Has the mother till take in news as if the cloud had just told her. The handheld is set up
  // with hearsNews false, so it depends on her passing this on.
  const isTold = () => takeInNews(mother.db, () => syncCatalog(executor, mother.db, 'porto'));
  const fries = readProducts(waiter, 'porto').find(({ name }) => name === 'Patate fritte')!;
  cloud.state.products.put({ ...cloud.state.products.get(fries.id)!, name: 'Patatine' });
  await Promise.all([isTold(), house.pass(1000)]);
  const nameHere = () => readProducts(waiter, 'porto').find(({ id }) => id === fries.id)!.name;
  expect(await house.until(() => nameHere() === 'Patatine', 10_000)).toBe(true);
  expect(renewRights).toHaveBeenCalledOnce();

  // Somebody's rights stand in no catalogue.
  await Promise.all([isTold(), house.pass(1000)]);
  expect(await house.until(() => renewRights.mock.calls.length === 2, 10_000)).toBe(true);
  stop();
  // What is left of the reading would keep the next house from its catalogue.
  await house.pass(100);
  expect(await house.until(() => !catalogSyncBusy())).toBe(true);
});

it('shuts out whoever has only the keys from before, and takes no order of theirs', async () => {
  const { mother, cloud } = house;
  expect(await house.until(isLinked)).toBe(true);
  house.cutInternet(true);
  // The list holds the new key and nothing else, so the one that the handheld has no longer
  // counts.
  const changed = JSON.stringify([{ id: 'changed', secret: btoa('k'.repeat(32)) }]);
  writeSetting(mother.db, SETTING_KEYS.lanKeys, changed);
  // The link has to fall soon after the change, with the mother till still running and no restart
  // in between.
  expect(await house.until(() => !isLinked(), 1000)).toBe(true);
  openTable('porto-tavolo-1');
  house.handheld.engine.kick();
  await house.pass(20_000);
  // The internet is cut as well, since the order could otherwise get to her by way of the cloud
  // and hide whether she refused it.
  expect([isLinked(), readOpenOrders(mother.db, 'porto'), cloud.state.orders.size]).toEqual([false, [], 0]);

  writeSetting(waiter, SETTING_KEYS.lanKeys, changed);
  expect(await house.until(isLinked)).toBe(true);
  // The order was kept in the outbox through all this. With the right key it goes through without
  // being entered again.
  await tellMother();
  expect(readOpenOrders(mother.db, 'porto')).toHaveLength(1);
});

it('has a line left for a handheld when a stranger holds all of them', async () => {
  const { handheld, mother, lan } = house;
  // The handheld gives up the line it has, so linking again means getting a new one while the
  // stranger's forty are open.
  handheld.stop();
  expect(await house.until(() => !isLinked())).toBe(true);
  const target = { host: mother.device.address, port: LAN_PORT, connectTimeoutMs: 1000 };
  const stranger = lan.device('telefono');
  const lines = Array.from({ length: 40 }, () =>
    stranger.openTcp(target, { connected() {}, failed() {}, closed() {} }),
  );
  await house.pass(500);
  house.startHandheld();
  expect(await house.until(isLinked, 3000)).toBe(true);
  for (const line of lines) line.destroy();
});

it('finds its mother till after a while in which its disk gave nothing', async () => {
  expect(await house.until(isLinked)).toBe(true);
  // Replaces the method on this one database object, so reading fails for the handheld while the
  // mother till's disk works on.
  const all = vi.spyOn(waiter, 'all').mockImplementation(() => {
    throw new DiskError('database is locked');
  });
  await house.pass(6000);
  house.handheld.device.setFault('out of reach');
  expect(await house.until(() => !isLinked())).toBe(true);
  // The disk recovers before the handheld can be reached again, so what is tested is that the
  // failed reads haven't stopped the search for good.
  all.mockRestore();
  house.handheld.device.setFault(null);
  expect(await house.until(isLinked)).toBe(true);
});

it('asks a mother till again whose disk was full', async () => {
  const { mother } = house;
  expect(await house.until(isLinked)).toBe(true);
  const run = vi.spyOn(mother.db, 'run').mockImplementation(() => {
    throw new DiskError('database or disk is full');
  });
  // Leaves the mother till as the one place the order can go, so its arrival at the end is her
  // doing.
  house.cutInternet(true);
  const orderId = openTable('porto-tavolo-1');
  house.handheld.engine.kick();
  await house.pass(3000);
  // Shows that she did try to write. Without this, the empty list below could just as well mean
  // that nothing had reached her.
  expect(run).toHaveBeenCalled();
  expect(readOpenOrders(mother.db, 'porto')).toEqual([]);
  run.mockRestore();
  await tellMother();
  expect(readOpenOrders(mother.db, 'porto').map(({ id }) => id)).toEqual([orderId]);
});

it('hears all orders anew when its own disk was full as the mother till told them', async () => {
  const { mother } = house;
  expect(await house.until(isLinked)).toBe(true);
  const run = vi.spyOn(waiter, 'run').mockImplementation(() => {
    throw new DiskError('database or disk is full');
  });
  const there = { locationId: 'porto', tableId: 'porto-tavolo-1', channel: 'dine_in', people: 2 } as const;
  const orderId = doCreateOrder(mother.db, there);
  // Nothing happens to the order any more.
  await house.pass(20_000);
  // Confirms that her news came while the disk was full. As the order doesn't change afterwards,
  // no later change can bring it along, and the handheld has to ask for the whole again.
  expect(run).toHaveBeenCalled();
  run.mockRestore();
  expect(await house.until(() => readOrder(waiter, orderId) !== null, 10_000)).toBe(true);
});

it('shows an order as the mother till has it again when a gesture on it was given up', async () => {
  expect(await house.until(isLinked)).toBe(true);
  const orderId = openTable('porto-tavolo-1');
  await tellMother();
  house.cutInternet(true);
  await house.pass(1000);
  const dishId = addDish(waiter, orderId, 'Patate fritte');
  // Runs in the same turn as addDish, before a timer or an answer can come in between, so the
  // gesture is still pending and becomes flagged instead of being sent.
  waiter.run(`UPDATE outbox_command SET state = 'flagged' WHERE state = 'pending'`);
  await house.pass(1000);
  const [flagged] = flaggedCommands(waiter);
  discardFlaggedGesture(waiter, flagged!);
  const isShown = () => readItems(waiter, orderId).some(({ id }) => id === dishId);
  // Discarding the gesture doesn't take the dish away at once. It goes when the handheld has the
  // order again as the mother till knows it, which is why the next line waits.
  expect(isShown()).toBe(true);
  expect(await house.until(() => !isShown())).toBe(true);
});

it('keeps an order closed that the mother till has yet to see closed', async () => {
  expect(await house.until(isLinked)).toBe(true);
  const orderId = doCreateOrder(waiter, { locationId: 'porto', tableId: null, channel: 'dine_in', people: 0 });
  await tellMother();
  expect(await house.until(isSent)).toBe(true);
  // She goes on holding the order as open, while the closing gets to the cloud.
  house.deafenMother();
  await house.pass(1000);
  doCloseOrder(waiter, orderId);
  await tellMother();
  // Long enough for her outdated account to come by repeatedly; the closed order must not open
  // again on the waiter's side.
  await house.pass(90_000);
  expect([readOrder(waiter, orderId)!.status, house.cloud.state.orders.get(orderId)!.status]).toEqual([
    'closed',
    'closed',
  ]);
});

it('finds a mother till that has moved by what the cloud knows of her', async () => {
  const { handheld, mother, lan } = house;
  expect(await house.until(isLinked)).toBe(true);
  lan.setDiscovery(false);
  mother.device.move();
  await house.pass(6000);
  // The counter-check: with discovery off and the old address useless, the handheld doesn't find
  // her by itself. The link further down is then owed to fetchLan.
  expect(isLinked()).toBe(false);
  handheld.stop();
  // Read after the move, so it is the new address. The handheld also has to keep it, which the
  // last check of the test looks at.
  const place = { address: mother.device.address, port: LAN_PORT };
  house.startHandheld({ fetchLan: async () => ({ keys: readLanKeys(waiter), mother: place }) });
  expect(await house.until(isLinked)).toBe(true);
  expect(readMotherAddress(waiter)).toEqual(place);
});

it('passes by another till that has her old address', async () => {
  const { handheld, mother, lan } = house;
  expect(await house.until(isLinked)).toBe(true);
  const other = house.startOtherTill();
  lan.setDiscovery(false);
  // The remembered address now leads to a till that does answer but isn't the mother till. Getting
  // a connection there must not be enough to count as linked.
  writeMotherAddress(waiter, other.place);
  handheld.stop();
  const place = { address: mother.device.address, port: LAN_PORT };
  house.startHandheld({ fetchLan: async () => ({ keys: readLanKeys(waiter), mother: place }) });
  expect(await house.until(isLinked)).toBe(true);
  expect(readMotherAddress(waiter)).toEqual(place);
  await Promise.all([other.stop(), house.pass(100)]);
});

it.each([
  ['at once', false],
  ['when the internet is back', true],
])('frees a table that was left while the waiter was out of reach, %s', async (_when, isOffline) => {
  const { handheld, mother } = house;
  expect(await house.until(isLinked)).toBe(true);
  const orderId = openTable('porto-tavolo-1');
  await tellMother();
  expect(await house.until(isSent)).toBe(true);
  handheld.device.setFault('out of reach');
  expect(await house.until(() => !isLinked())).toBe(true);
  // Read while the link is down, so the waiter's copy carries the cloud's timestamp; the check
  // below makes sure of it. Such an order then disappears from the mother till without the
  // handheld hearing of it.
  await house.readOrder(orderId);
  expect(readOrder(waiter, orderId)!.serverUpdatedAt).not.toBeNull();
  doCancelOrder(mother.db, orderId);
  mother.engine.kick();
  expect(await house.until(isSent)).toBe(true);
  // In the second case the handheld meets the mother till while the cloud can't be asked what
  // became of the order. In the first, the later call that restores the internet changes nothing.
  house.cutInternet(isOffline);
  handheld.device.setFault(null);
  expect(await house.until(isLinked)).toBe(true);
  await house.pass(1000);
  house.cutInternet(false);
  expect(await house.until(() => readOpenOrders(waiter, 'porto').length === 0)).toBe(true);
});

it('serves handhelds as soon as the port is free', async () => {
  const { mother } = house;
  await Promise.all([mother.stop(), house.pass(100)]);
  // Takes the port on her own device, so startMother can't listen there. It accepts lines and does
  // nothing with them, so a handheld that gets through still finds no mother till.
  const leftOver = mother.device.listenTcp(LAN_PORT, { accepted: () => ({ failed() {}, closed() {} }), failed() {} });
  house.startMother();
  await house.pass(10_000);
  expect(isLinked()).toBe(false);
  await leftOver.close();
  // Nobody calls startMother a second time: she has to try the port again by herself, and the long
  // limit leaves room for the pause between tries.
  expect(await house.until(isLinked, 80_000)).toBe(true);
});

it.each([
  [1, 'works'],
  [2, 'works'],
  [3, 'is gone'],
  [4, 'is gone'],
  [5, 'comes and goes'],
  [6, 'comes and goes'],
])('brings every dish to the kitchen once, whatever fails (evening %i, the internet %s)', async (seed, internet) => {
  const { handheld, mother, kitchen } = house;
  // The seed fixes the throws, so an evening that fails can be played again. An added or moved
  // throw shifts those after it and turns the same seed into another evening.
  const dice = createDice(seed);
  const ordered: string[] = [];
  const tables = ['porto-tavolo-1', 'porto-tavolo-2', 'porto-tavolo-3'];
  const orderAt = (tableId: string) => readOpenOrders(waiter, 'porto').find((order) => order.tableId === tableId)?.id;
  house.cutInternet(internet === 'is gone');

  const deeds = [
    () => {
      const tableId = dice.oneOf(tables);
      const orderId = orderAt(tableId) ?? openTable(tableId);
      // Numbered by what was ordered so far, from "Piatto 1" on, so no two dishes share a name. A
      // dish that is lost or cooked twice can then be told from the kitchen list.
      const name = `Piatto ${ordered.length + 1}`;
      doAddFreeItem(waiter, { orderId, name, unitPriceCents: 900, vatRateBasisPoints: 1000, quantity: 1 });
      ordered.push(name);
    },
    () => {
      const orderId = orderAt(dice.oneOf(tables));
      // A table without an open order is passed over; that step then does nothing.
      if (orderId) doSubmitOrder(waiter, orderId);
    },
  ];
  const rarer = [
    () => house.cutInternet(dice.falls(0.5)),
    // She is dead for a while.
    async () => {
      mother.engine.stop();
      await Promise.all([mother.stop(), house.pass(dice.upTo(60_000))]);
      // Both have to come back, the engine and the server. The tail of the test restores faults
      // and the internet but starts neither, so each trouble that stops her has to start her
      // again.
      mother.engine.start();
      house.startMother();
    },
  ];
  const troubles = [
    ...(internet === 'comes and goes' ? rarer : []),
    () => handheld.device.setFault(dice.oneOf(['out of reach', 'silent', null])),
    () => mother.device.setFault(dice.oneOf(['silent', null])),
    () => mother.device.move(),
    async () => {
      await Promise.all([mother.stop(), house.pass(100)]);
      house.startMother();
    },
    () => house.sayNonsense(),
  ];
  for (let step = 0; step < 30; step++) {
    // About three steps in ten are troubles, so some nine of the thirty. Awaiting the result suits
    // both kinds, those that finish at once and those that take time.
    await dice.oneOf(dice.falls(0.3) ? troubles : deeds)();
    handheld.engine.kick();
    // As long as news from the cloud takes.
    await house.pass(1000 + dice.upTo(20_000));
  }

  // Heals the link first and leaves the internet as it was. The handheld hands over what it has
  // left before the cloud is told, which in the evenings without internet is the cloud's first
  // news of anything.
  for (const { device } of [handheld, mother]) device.setFault(null);
  expect(await house.until(isLinked)).toBe(true);
  await tellMother();
  house.cutInternet(false);
  mother.engine.kick();
  expect(await house.until(isSent)).toBe(true);
  await house.pass(2000);
  // Dishes that were added but not yet sent would be missing from the kitchen without being lost.
  // Sending the open orders once more makes the whole list of ordered dishes the right
  // expectation.
  for (const { id } of readOpenOrders(waiter, 'porto')) doSubmitOrder(waiter, id);
  await tellMother();
  expect(await house.until(isSent)).toBe(true);
  await house.pass(2000);
  // Both sides are sorted as text, so "Piatto 10" comes before "Piatto 2" in each. Equality means
  // that no dish is missing and none was printed twice.
  expect(dishesOf(kitchen)).toEqual(ordered.toSorted());
});
