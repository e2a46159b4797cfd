/*
 * Plays two evenings on a till in the hall, a till at the bar and a handheld. In the first they
 * lose the network and the hall's till dies twice, so that the bar takes over as hub; in the
 * second nothing goes wrong, and nobody may be interrupted. Orders are often paid on another
 * device than the one that took them. Both compare the kitchens' paper and the printed receipts
 * with the parties, and the first ends by opening all three databases, which closes the devices.
 */
import { expect } from 'vitest';
import { disagreements } from '../../dev/soak/books/agreement';
import { differentBills, lostDeeds } from '../../dev/soak/handhelds/agreement';
import type { World } from '../../dev/world';
import { DOOR_PATH } from '../../src/platform/tcp/door';
import { readOpenOrders } from '../../src/store/orders/work-order';
import { formatEuro } from '../../src/ui/kit/text/euro';
import { dishesOf, dishesOnPaper } from './paper';
import { billOf, onCard, type Party } from './parties';
import { openTillDatabase } from './till-database';
import { fiscalPrinter } from './tonight';
import { startHandheld, Waiter } from './waiter';
import { it, type TillPage } from '../till-page';

const PATIENCE = { timeout: 60_000 };
/** A hub that has said nothing for two minutes may be replaced. */
const SILENCE_MS = 180_000;
/** Between a sheet on paper and the till's note of it; one that dies in between prints it again. */
const NOTED_MS = 2000;
/** From dishes that went by the internet to the question whether they are in the kitchen. */
const ALARMED_MS = 15_000;

/** Everybody eats something else, so that each sheet and each receipt can be told from the others. */
const EATEN: Record<string, string[]> = {
  1: ['Polpo e patate', 'Gnocchi al pesto'],
  5: ['Trofie al pesto'],
  7: ['Orata al sale'],
  9: ['Mandilli al pesto'],
  11: ['Fritto misto'],
  V1: ['Ravioli al tocco'],
  V4: ['Branzino alla ligure'],
};
/**
 * Nobody pays for these tables, so theirs have to be the only orders still open at the end, in
 * this order.
 */
const STAY = ['1', '7'];

/**
 * Each dish is a round of its own: table 1 has rounds 0 and 1, the others only round 0. The table
 * has to be in EATEN.
 */
const partyAt = (table: string): Party => ({
  table,
  guests: 2,
  rounds: EATEN[table]!.map((dish) => [{ dish, count: 1, choice: null }]),
  discount: null,
  parts: 1,
  first: null,
});

async function order(waiter: Waiter, table: string, round = 0): Promise<void> {
  // Only the first round seats the guests; a later one goes back to a table that is already taken.
  if (round === 0) await waiter.seat(partyAt(table));
  else await waiter.goTo(table);
  await waiter.order(partyAt(table).rounds[round]!);
  await waiter.send();
}

/** Whoever can't print the receipt now is told so, and goes on. */
async function pay(waiter: Waiter, table: string): Promise<void> {
  await waiter.goTo(table);
  await waiter.tap('Cassa');
  await waiter.takeParts(1);
  await waiter.isDone();
}

/** Somebody at the bar, whose drink is handed over where it is typed. */
async function orderAtCounter(waiter: Waiter, dish: string): Promise<void> {
  await waiter.tap('Al banco', '+ Nuovo al banco');
  await waiter.order([{ dish, count: 1, choice: null }]);
  await waiter.reads(1, dish);
  await waiter.tap('Indietro');
  await waiter.isDone();
}

async function payAtCounter(waiter: Waiter, dish: string): Promise<void> {
  // The order is found by its price alone, so two open ones at the same price couldn't be told
  // apart.
  await waiter.tap('Al banco', new RegExp(formatEuro(onCard(dish).cents!)), 'Contanti', 'Indietro');
  await waiter.isDone();
}

const isLinked = (handheld: TillPage) => handheld.button(/: Collegato a Cassa sala/).waitFor(PATIENCE);

const issuedReceipts = ({ cloud }: World) => [...cloud.state.receipts].filter(({ status }) => status === 'issued');

/**
 * Without a comparison toSorted goes by text, with 1450 before 900. The bills are sorted the same
 * way, so the two lists can be compared.
 */
const receiptTotals = (world: World) =>
  fiscalPrinter(world)
    .memory.documents.map(({ receipt }) => receipt.totalCents)
    .toSorted();

const isFired = ({ cloud }: World, dish: string) =>
  [...cloud.state.orderLines].some(({ name, status }) => name === dish && status === 'fired');

it('serves an evening on three devices that lose each other', { timeout: 600_000 }, async ({ openTill, world }) => {
  const hall = await openTill();
  const bar = await openTill(1280, 800, 'cassa-2');
  const handheld = await openTill(360, 740, 'palmare');
  const devices = [hall, bar, handheld];
  const [cashier, barman, waiter] = [new Waiter(hall), new Waiter(bar), new Waiter(handheld)];
  await hall.start();
  await bar.signIn('marta');
  await bar.chooseTill('Cassa bar');
  await startHandheld(handheld);
  // The handheld has to be linked to the hall before the network goes.
  await isLinked(handheld);
  await order(waiter, '1');
  await order(barman, '5');
  await order(cashier, 'V1');

  // V4 is ordered on the handheld and paid in the hall while all three are off, so the order has
  // to pass between them without the cloud.
  for (const device of devices) device.network = 'off';
  await order(waiter, 'V4');
  await order(waiter, '1', 1);
  await order(barman, '9');
  await pay(cashier, 'V4');
  await pay(barman, '5');
  for (const device of devices) device.network = 'on';

  await hall.die();
  // The hall's till is down here, so this order and the next payment have to do without it.
  await order(waiter, '11');
  await pay(barman, '9');
  await hall.launch();
  // Linked again first, so that table 7 is ordered with the hall back as hub.
  await isLinked(handheld);
  await order(waiter, '7');
  // A hub that has printed and told nobody has it printed again by the next: the question warns of it.
  await expect.poll(() => issuedReceipts(world).length, PATIENCE).toBe(3);
  // Before the hall's till dies again, the cloud has to know the dish as fired and the kitchen has
  // to have it on paper.
  await expect.poll(() => isFired(world, 'Orata al sale'), PATIENCE).toBe(true);
  // The array makes the name a single key, where a plain string would be read as a path.
  await expect.poll(() => dishesOnPaper(world), PATIENCE).toHaveProperty(['cucina: Orata al sale']);
  await hall.page.waitForTimeout(NOTED_MS);

  await hall.die();
  // Three minutes pass for the world and for the bar's page alike, more than the two after which a
  // silent hub may be replaced.
  world.faults.clockOffMs = SILENCE_MS;
  await bar.device.clock.setSystemTime(Date.now() + SILENCE_MS);
  // A device learns the house's time from whatever the cloud answers next.
  await bar.comeBack();
  await bar.button('Trasferisci l’hub').click(PATIENCE);
  // Table 11 was ordered on the handheld, and is paid at the bar once that has taken over.
  await pay(barman, '11');
  await hall.launch();
  // The hall's till returns to a house whose hub has moved, and its notice is dismissed before V1
  // is paid there.
  await hall.button('Ho capito').click(PATIENCE);
  await pay(cashier, 'V1');

  const parties = Object.keys(EATEN).map(partyAt);
  // Five of the seven tables pay: 5, 9, 11, V1 and V4.
  const bills = parties.filter(({ table }) => !STAY.includes(table)).map(billOf);
  // The dishes of those who stay count as well. The numbers have to be equal, so a sheet printed
  // twice fails here just as a lost one does.
  await expect.poll(() => dishesOnPaper(world), PATIENCE).toEqual(dishesOf(parties));
  await expect.poll(() => issuedReceipts(world).length, PATIENCE).toBe(bills.length);
  expect(receiptTotals(world)).toEqual(bills.toSorted());
  await isLinked(handheld);
  // V1 was paid last and only in the hall, so this shows that the news has reached each device.
  for (const one of [cashier, barman, waiter]) await one.seesFree('V1');

  const [till, second, inHand] = [
    await openTillDatabase(hall),
    await openTillDatabase(bar),
    await openTillDatabase(handheld),
  ];
  const stay = STAY.map((table) => `porto-tavolo-${table}`);
  for (const db of [till, second, inHand]) {
    expect(readOpenOrders(db, 'porto').map(({ tableId }) => tableId)).toEqual(stay);
  }
  expect([...disagreements(world.cloud, till), ...disagreements(world.cloud, second)]).toEqual([]);
  // Of what has been paid at the till a handheld keeps only that it is over.
  expect([...differentBills(inHand, till), ...lostDeeds(world.cloud, inHand, [till])]).toEqual([]);
});

it(
  'leaves everybody alone on an evening with nothing wrong in it',
  { timeout: 300_000 },
  async ({ openTill, world }) => {
    const hall = await openTill();
    const bar = await openTill(1280, 800, 'cassa-2');
    const garden = await openTill(360, 740, 'palmare');
    // Closes the handheld's direct line to the tills, which leaves it the internet. The route has
    // to be set before the handheld starts, as it only catches sockets opened afterwards.
    await garden.device.routeWebSocket(new RegExp(DOOR_PATH), (line) => line.close());
    const [cashier, barman, waiter] = [new Waiter(hall), new Waiter(bar), new Waiter(garden)];
    await hall.start();
    await bar.signIn('marta');
    await bar.chooseTill('Cassa bar');
    await startHandheld(garden);
    await garden.button(/: Via internet/).waitFor(PATIENCE);
    // Gives one list of texts for each device. It reads what is on the page at that moment without
    // waiting, hence the pauses before it is called.
    const interruptions = () =>
      Promise.all(
        [hall, bar, garden].map(({ page }) =>
          page
            .getByRole('button', { name: /^Avvisi/ })
            .or(page.getByRole('dialog'))
            .or(page.getByRole('alert'))
            .allInnerTexts(),
        ),
      );

    await order(waiter, '11');
    await order(barman, '5');
    await order(cashier, 'V4');
    for (const drink of ['Spritz', 'Caffè']) await orderAtCounter(barman, drink);
    await orderAtCounter(cashier, 'Prosecco');
    // The drinks from the counter are missing from what is expected, so one that reached a
    // kitchen's printer would fail here.
    await expect.poll(() => dishesOnPaper(world), PATIENCE).toEqual(dishesOf(['11', '5', 'V4'].map(partyAt)));
    // Gives a late alarm the time to show up before the pages are read.
    await garden.page.waitForTimeout(ALARMED_MS);
    expect(await interruptions()).toEqual([[], [], []]);
    // Each order is paid on another device than the one that took it, the drinks at the counter
    // included.
    await pay(barman, '11');
    await pay(cashier, '5');
    await pay(barman, 'V4');
    for (const drink of ['Spritz', 'Caffè']) await payAtCounter(cashier, drink);
    await payAtCounter(barman, 'Prosecco');
    // A table's bill includes two covers, 500 cents, while a drink at the counter costs just its
    // price.
    const bills = [
      ...['11', '5', 'V4'].map((table) => billOf(partyAt(table))),
      ...['Spritz', 'Caffè', 'Prosecco'].map((drink) => onCard(drink).cents!),
    ];
    await expect.poll(() => receiptTotals(world), PATIENCE).toEqual(bills.toSorted());
    // Paying could raise an alarm of its own, so the same quiet is asked for once more.
    await garden.page.waitForTimeout(ALARMED_MS);
    expect(await interruptions()).toEqual([[], [], []]);
  },
);
