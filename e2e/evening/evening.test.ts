/*
 * Plays the happenings of one seeded evening on a single till, then waits until the kitchen's
 * paper, the cloud's payments and receipts, and the calls in flight have settled. Only then does
 * it open the till's database, which closes the till, and compare the single amounts in the cloud,
 * on the device and in the fiscal printer.
 */
import type { Request } from 'playwright-core';
import { expect } from 'vitest';
import { disagreements } from '../../dev/soak/books/agreement';
import { ledgerCounts } from '../../src/print/ledger/ledger-reads';
import { dishesOf, dishesOnPaper } from './paper';
import { billOf, PARTIES } from './parties';
import { openTillDatabase } from './till-database';
import { bringPaper, fiscalPrinter, kitchenPrinter, tonight, type Service } from './tonight';
import { Waiter } from './waiter';
import { it, type TillPage } from '../till-page';

const SEED = Number(process.env.EVENING ?? 1);
const PATIENCE = { timeout: 60_000 };

async function serve(service: Service): Promise<void> {
  // The same seed gives the same list, so the seed in the error is enough to play a failed evening
  // again.
  for (const { where, happens } of tonight(SEED)) {
    try {
      if (await service.waiter.question().isVisible()) await bringPaper(service);
      await happens(service);
    } catch (error) {
      throw new Error(`It went wrong at ${where}, with EVENING=${SEED}`, { cause: error });
    }
  }
  if (!kitchenPrinter(service.world).state.hasPaper) await bringPaper(service);
}

/** Counts the calls of the till that wait for their answer. */
function countCalls({ device }: TillPage): () => number {
  // Playwright passes the same Request object to all three events, so a call can be removed by
  // identity.
  const calls = new Set<Request>();
  device.on('request', (call) => void calls.add(call));
  device.on('requestfinished', (call) => void calls.delete(call));
  device.on('requestfailed', (call) => void calls.delete(call));
  // A till that died waits for nothing.
  return () => [...calls].filter((call) => !call.frame().page().isClosed()).length;
}

/**
 * Compares numbers, since a plain sort would put 1000 before 250. Lists of amounts also show a
 * missing payment and a surplus one that a total would let cancel out.
 */
const inOrder = (amounts: Iterable<{ amountCents: number }>) =>
  Array.from(amounts, ({ amountCents }) => amountCents).sort((one, other) => one - other);
const sum = (amounts: readonly number[]) => amounts.reduce((total, cents) => total + cents, 0);

it('serves a whole evening, and loses neither a dish nor a cent', { timeout: 900_000 }, async ({ openTill, world }) => {
  const till = await openTill();
  // Listens before the till starts, so that the calls of its start are counted too.
  const waitingCalls = countCalls(till);
  await till.start();
  const waiter = new Waiter(till);
  await serve({ till, waiter, world });

  const { payments, receipts } = world.cloud.state;
  await expect.poll(() => dishesOnPaper(world), PATIENCE).toEqual(dishesOf(PARTIES));
  await expect.poll(() => sum(inOrder(payments)), PATIENCE).toBe(sum(PARTIES.map(billOf)));
  const reported = () => [...receipts].filter(({ status }) => status === 'issued').length;
  // The total has to be right first: payments.size is read once, as this poll begins.
  await expect.poll(reported, PATIENCE).toBe(payments.size);
  await expect.poll(waitingCalls, PATIENCE).toBe(0);
  await waiter.tap('Apri il menu');
  await till.text('Sincronizzato').waitFor();

  const db = await openTillDatabase(till);
  // The cloud's amounts, already checked against the bills, are the measure for the till and the
  // printer.
  const paid = inOrder(payments);
  expect(inOrder(db.all('SELECT amount_cents AS amountCents FROM local_payment'))).toEqual(paid);
  const { documents } = fiscalPrinter(world).memory.day;
  expect(inOrder(documents.map(({ receipt }) => ({ amountCents: receipt.totalCents })))).toEqual(paid);
  expect(ledgerCounts(db)).toMatchObject({ queued: 0, failed: 0, needsCheck: 0 });
  expect(disagreements(world.cloud, db)).toEqual([]);
});
