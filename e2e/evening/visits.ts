/*
 * Turns a list of parties into one evening of timed table visits that can be replayed from a seed.
 * A visit is a function that drives the waiter, and sometimes the till or a printer, for one
 * party. Two helpers build the ordinary visits of order and pay, and a table of troubles swaps in
 * a restart of the till at certain tables. The result is sorted by time, so visits to different
 * tables interleave while those to one table keep their order.
 */
import { expect } from 'vitest';
import { createDice } from '../../dev/soak/dice';
import type { World } from '../../dev/world';
import type { TillPage } from '../till-page';
import { PARTIES } from './parties';
import type { Party } from './parties';
import type { Waiter } from './waiter';

export interface Service {
  till: TillPage;
  waiter: Waiter;
  world: World;
}

/** What happens when somebody comes to a table. */
type Visit = (service: Service, party: Party) => Promise<void>;

/**
 * The exclamation mark checks nothing at run time: with a wrong id this gives undefined, and the
 * first use of the printer throws.
 */
export const kitchenPrinter = ({ devices }: World) => devices.ticketPrinters.get('porto-stampante-cucina')!;
export const fiscalPrinter = ({ devices }: World) => devices.fiscalPrinters.get('porto-rt')!;

const order =
  (round: number): Visit =>
  async ({ waiter }, party) => {
    // Seating also taps the number of guests and opens the table, which is asked of a free table,
    // so later rounds just go there.
    if (round === 0) await waiter.seat(party);
    else await waiter.goTo(party.table);
    await waiter.order(party.rounds[round]!);
    await waiter.send();
  };

const pay: Visit = async ({ waiter }, party) => {
  // Goes first because it opens the table's order and enters the discount; taking the money starts
  // from whatever the till shows.
  await waiter.bringBill(party);
  await waiter.takeMoney(party);
};

const tillDiesAsTheyOrder: Visit = async ({ till, waiter }, party) => {
  const [first, ...others] = party.rounds[0]!;
  await waiter.seat(party);
  await waiter.order([first!]);
  // Waits until the line is shown, so the restart hits an order that is begun but not yet sent.
  await waiter.reads(first!.count, first!.dish);
  await till.restart();
  await waiter.goTo(party.table);
  await waiter.order(others);
  await waiter.send();
};

const tillDiesWhileTheKitchenHasNoPaper: Visit = async (service, party) => {
  // Has to come before the order is sent. Nothing in this visit puts paper back, so the printer
  // stays empty for the tables after it.
  kitchenPrinter(service.world).state.hasPaper = false;
  await order(0)(service, party);
  await service.till.restart();
};

/** A receipt is on paper, and the till hasn't heard of it. */
const tillDiesAsTheyPay: Visit = async ({ till, waiter, world }, party) => {
  const { memory, next } = fiscalPrinter(world);
  // Counted before paying, since the printer's memory may already hold receipts of other tables.
  const printed = memory.documents.length;
  await waiter.bringBill(party);
  await waiter.split(party.parts, party.guests);
  next({ kind: 'mute' });
  await waiter.takeParts(1);
  // Restarting before the new document is in memory would test a lost print instead of an
  // unreported one.
  await expect.poll(() => memory.documents.length, { timeout: 30_000 }).toBe(printed + 1);
  await till.restart();
  await waiter.answer('Sì, è uscito');
  await waiter.goTo(party.table);
  await waiter.tap('Cassa');
  // One part was paid before the restart: with 3 parts, 2 are left here.
  await waiter.takeParts(party.parts - 1);
};

/** By the table that it hits: in place of the first order there, or of the bill. */
const TROUBLE: Partial<Record<string, { first?: Visit; last?: Visit }>> = {
  V3: { first: tillDiesAsTheyOrder },
  8: { first: tillDiesWhileTheKitchenHasNoPaper },
  2: { last: tillDiesAsTheyPay },
};

function visitsTo({ table, rounds }: Party): Visit[] {
  const { first = order(0), last = pay } = TROUBLE[table] ?? {};
  // The index counts from the second round, hence the plus one: three rounds give first, order(1),
  // order(2), last.
  return [first, ...rounds.slice(1).map((_, round) => order(round + 1)), last];
}

/** All visits of the evening. Another seed mixes the tables in another way. */
export function visitsOfTheEvening(seed: number) {
  const dice = createDice(seed);
  return PARTIES.flatMap((party) => {
    const visits = visitsTo(party);
    // Drawn at random, then sorted, so a party can't pay before it orders: 700, 100, 400 become
    // 100, 400, 700. The draws come from one dice, so another round for an early party shifts the
    // times of those after it.
    const times = visits.map(() => dice.between(0, 1000)).sort((one, other) => one - other);
    return visits.map((visit, index) => ({ at: times[index]!, party, visit }));
  }).sort((one, other) => one.at - other.at);
}
