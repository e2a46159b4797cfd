import { expect } from 'vitest';
import { disagreements } from '../dev/soak/agreement';
import { createDice } from '../dev/soak/dice';
import type { World } from '../dev/world';
import { dishesOf, dishesOnPaper } from './evening/paper';
import { billOf, PARTIES } from './evening/parties';
import type { Party } from './evening/parties';
import { openTillDatabase } from './evening/till-database';
import { Waiter } from './evening/waiter';
import { it } from './till-page';
import type { TillPage } from './till-page';

/** Another one has the same parties come and call in another order. */
const SEED = Number(process.env.EVENING ?? 1);
const HOUR_MS = 3_600_000;

interface Service {
  till: TillPage;
  waiter: Waiter;
  world: World;
}

type Visit = (service: Service, party: Party) => Promise<void>;

const orders =
  (round: number): Visit =>
  async ({ waiter }, party) => {
    if (round === 0) await waiter.seat(party);
    else await waiter.goTo(party.table);
    await waiter.order(party.rounds[round]!);
    await waiter.send();
  };

const pays: Visit = async ({ waiter }, party) => {
  await waiter.goTo(party.table);
  await waiter.discount(party);
  await waiter.takeMoney(party);
};

const kitchenOf = ({ devices }: World) => devices.ticketPrinters.get('porto-stampante-cucina')!;
const fiscalPrinterOf = ({ devices }: World) => devices.fiscalPrinters.get('porto-rt')!;

const diesWhileTheyOrder: Visit = async ({ till, waiter }, party) => {
  const [first, ...others] = party.rounds[0]!;
  await waiter.seat(party);
  await waiter.order([first!]);
  await waiter.reads(first!.count, first!.dish);
  await till.restart();
  await waiter.goTo(party.table);
  await waiter.order(others);
  await waiter.send();
};

const diesAsAPrinterIsOutOfPaper: Visit = async ({ till, waiter, world }, party) => {
  await waiter.seat(party);
  await waiter.order(party.rounds[0]!);
  kitchenOf(world).state.hasPaper = false;
  await waiter.send();
  await till.restart();
};

/** The receipt is on paper, and the till doesn't know it yet. */
const diesAsTheyPay: Visit = async ({ till, waiter, world }, party) => {
  const { memory, next } = fiscalPrinterOf(world);
  const printed = memory.documents.length;
  await waiter.goTo(party.table);
  await waiter.discount(party);
  await waiter.split(party.guests, party.guests);
  next({ kind: 'mute' });
  await waiter.takeParts(1);
  await expect.poll(() => memory.documents.length, { timeout: 20_000 }).toBe(printed + 1);
  await till.restart();
  await waiter.answers('Sì, è uscito');
  await waiter.goTo(party.table);
  await waiter.tap('Cassa');
  await waiter.takeParts(party.guests - 1);
};

async function bringsPaper({ waiter, world }: Service): Promise<void> {
  kitchenOf(world).state.hasPaper = true;
  await waiter.answers('No, ristampa');
}

const TROUBLE: Record<string, Partial<Record<'first' | 'last', Visit>>> = {
  V3: { first: diesWhileTheyOrder },
  8: { first: diesAsAPrinterIsOutOfPaper },
  10: { last: diesAsTheyPay },
};

/** Everybody's visits in their own order, and the parties among each other as they come. */
function tonight() {
  const dice = createDice(SEED);
  return PARTIES.flatMap((party) => {
    const visits = [...party.rounds.map((_, round) => orders(round)), pays];
    const { first, last } = TROUBLE[party.table] ?? {};
    if (first) visits[0] = first;
    if (last) visits[visits.length - 1] = last;
    const times = visits.map(() => dice.between(0, 1000)).sort((one, other) => one - other);
    return visits.map((visit, index) => ({ at: times[index]!, party, visit }));
  }).sort((one, other) => one.at - other.at);
}

const sum = (amounts: readonly number[]) => amounts.reduce((total, cents) => total + cents, 0);

it('serves a whole evening, and loses neither a dish nor a cent', async ({ openTill, world }) => {
  const till = await openTill();
  await till.start();
  const service = { till, world, waiter: new Waiter(till) };
  const t0 = Date.now();
  const visits = tonight();
  for (const [index, { party, visit }] of visits.entries()) {
    console.log(Date.now() - t0, party.table, visit.name, await till.button(/^Avvisi/).isVisible());
    if (index === Math.floor(visits.length / 3)) till.network = 'off';
    if (index === Math.floor(visits.length / 2)) {
      world.faults.clockOffMs = HOUR_MS;
      await till.device.clock.setSystemTime(Date.now() + HOUR_MS);
    }
    if (index === Math.floor((visits.length * 2) / 3)) till.network = 'on';
    till.page.setDefaultTimeout(20_000);
    if (await service.waiter.isAsked().isVisible()) await bringsPaper(service);
    try {
      await visit(service, party);
    } catch (error) { await till.page.screenshot({ path: '/tmp/ev/evening.png' }); throw error; }
  }

  if (!kitchenOf(world).state.hasPaper) {
    await service.waiter.isAsked().waitFor();
    await bringsPaper(service);
  }
  await expect.poll(() => dishesOnPaper(world), { timeout: 30_000 }).toEqual(dishesOf(PARTIES));
  await till.button('Apri il menu').click();
  await till.text('Sincronizzato').waitFor();
  console.log(Date.now() - t0, 'closing');
  const db = await openTillDatabase(till);
  const { day } = fiscalPrinterOf(world).memory;
  const takings = sum(PARTIES.map(billOf));
  expect({
    cloud: sum([...world.cloud.state.payments].map(({ amountCents }) => amountCents)),
    till: sum(db.all<{ cents: number }>('SELECT amount_cents AS cents FROM local_payment').map(({ cents }) => cents)),
    printer: day.totalCents,
  }).toEqual({ cloud: takings, till: takings, printer: takings });
  expect(disagreements(world.cloud, db)).toEqual([]);
});
