/*
 * Drives one till through a seeded list of visits, with a network outage laid over the middle of
 * it. Afterwards it holds the dishes on paper and the money in the cloud, the till's database and
 * the fiscal printer against what the parties ordered. The database comes last, since opening it
 * closes the till, and the page has to say first that it is in sync.
 */
import { expect } from 'vitest';
import { disagreements } from '../dev/soak/agreement';
import { dishesOf, dishesOnPaper } from './evening/paper';
import { billOf, PARTIES } from './evening/parties';
import { openTillDatabase } from './evening/till-database';
import { fiscalPrinter, kitchenPrinter, visitsOfTheEvening } from './evening/visits';
import type { Service } from './evening/visits';
import { Waiter } from './evening/waiter';
import { it } from './till-page';

/**
 * EVENING=7 plays evening 7; without the variable it is evening 1.
 */
const SEED = Number(process.env.EVENING ?? 1);
const HOUR_MS = 3_600_000;
const PATIENCE = { timeout: 60_000 };

const sum = (amounts: readonly number[]) => amounts.reduce((total, cents) => total + cents, 0);

async function bringPaper({ waiter, world }: Service): Promise<void> {
  // The paper has to be back before the answer, which asks for the sheet to be printed again.
  kitchenPrinter(world).state.hasPaper = true;
  await waiter.answer('No, ristampa');
}

/** The network goes, an hour passes, and it comes back. */
const NETWORK: Record<string, (service: Service) => void | Promise<void>> = {
  a: ({ till }) => void (till.network = 'off'),
  async b({ till, world }) {
    // The world's clock and the page's move by the same hour.
    world.faults.clockOffMs = HOUR_MS;
    await till.device.clock.setSystemTime(Date.now() + HOUR_MS);
  },
  c: ({ till }) => void (till.network = 'on'),
};

it('serves a whole evening, and loses neither a dish nor a cent', { timeout: 900_000 }, async ({ openTill, world }) => {
  const till = await openTill();
  await till.start();
  const waiter = new Waiter(till);
  const service = { till, waiter, world };

  const visits = visitsOfTheEvening(SEED);
  const t0 = Date.now();
  for (const [index, { party, visit }] of visits.entries()) {
    console.log(Date.now() - t0, party.table, visit.name);
    // With 45 visits the three steps come before those at index 15, 22 and 30.
    if (index === Math.floor(visits.length / 3)) await NETWORK.a!(service);
    if (index === Math.floor(visits.length / 2)) await NETWORK.b!(service);
    if (index === Math.floor((visits.length * 2) / 3)) await NETWORK.c!(service);
    try {
      // This looks once and doesn't wait, so a question that comes up later is met before the next
      // visit or after the last.
      if (await waiter.question().isVisible()) await bringPaper(service);
      await visit(service, party);
    } catch (error) {
      await till.page.screenshot({ path: '/tmp/ev/evening.png' });
      throw error;
    }
  }
  // No visit follows that could bring the paper, and the last dishes would stay unprinted.
  if (!kitchenPrinter(world).state.hasPaper) await bringPaper(service);
  console.log(Date.now() - t0, 'closing');
  const cdp = await till.device.browser()!.newBrowserCDPSession();
  console.log(
    (await cdp.send('SystemInfo.getProcessInfo')).processInfo.map((p) => `${p.type} ${p.cpuTime}`).join(', '),
    'node',
    process.cpuUsage(),
  );

  const { payments, receipts } = world.cloud.state;
  await expect.poll(() => dishesOnPaper(world), PATIENCE).toEqual(dishesOf(PARTIES));
  // One was closed by somebody who saw it, without its number.
  await expect
    .poll(() => [...receipts].filter(({ status }) => status === 'issued').length, PATIENCE)
    .toBe(payments.size - 1);
  await waiter.tap('Apri il menu');
  await till.text('Sincronizzato').waitFor();
  const db = await openTillDatabase(till);
  const takings = sum(PARTIES.map(billOf));
  // Three separate records of the same takings, each compared with the bills worked out from the
  // card.
  expect({
    cloud: sum([...payments].map(({ amountCents }) => amountCents)),
    till: sum(db.all<{ cents: number }>('SELECT amount_cents AS cents FROM local_payment').map(({ cents }) => cents)),
    printer: fiscalPrinter(world).memory.day.totalCents,
  }).toEqual({ cloud: takings, till: takings, printer: takings });
  expect(disagreements(world.cloud, db)).toEqual([]);
});
