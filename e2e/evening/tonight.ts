import { expect } from 'vitest';
import { createDice } from '../../dev/soak/clockwork/dice';
import type { World } from '../../dev/world';
import type { TillPage } from '../till-page';
import { PARTIES, type Party } from './parties';
import type { Waiter } from './waiter';

export interface Service {
  till: TillPage;
  waiter: Waiter;
  world: World;
}

export interface Happening {
  /** From 0, the first guests, to 1000. */
  at: number;
  where: string;
  happens(service: Service): Promise<void>;
}

/** Somebody comes to a table. */
type Visit = (service: Service, party: Party) => Promise<void>;

const HOUR_MS = 3_600_000;

export const kitchenPrinter = ({ devices }: World) => devices.ticketPrinters.get('porto-stampante-cucina')!;
export const fiscalPrinter = ({ devices }: World) => devices.fiscalPrinters.get('porto-rt')!;

/** The till tries by itself for a while before it asks. */
export async function bringPaper({ waiter, world }: Service): Promise<void> {
  await waiter.question().waitFor({ timeout: 60_000 });
  kitchenPrinter(world).state.hasPaper = true;
  await waiter.reprint();
}

const order =
  (round: number): Visit =>
  async ({ waiter }, party) => {
    if (round === 0) await waiter.seat(party);
    else await waiter.goTo(party.table);
    await waiter.order(party.rounds[round]!);
    await waiter.send();
  };

const pay: Visit = async ({ waiter }, party) => {
  await waiter.bringBill(party);
  await waiter.takeMoney(party);
};

const tillDiesAsTheyOrder: Visit = async ({ till, waiter }, party) => {
  const [first, ...others] = party.rounds[0]!;
  await waiter.seat(party);
  await waiter.order([first!]);
  await waiter.reads(first!.count, first!.dish);
  await till.restart();
  await waiter.goTo(party.table);
  await waiter.order(others);
  await waiter.send();
};

const tillDiesWhileTheKitchenHasNoPaper: Visit = async (service, party) => {
  kitchenPrinter(service.world).state.hasPaper = false;
  await order(0)(service, party);
  await service.till.restart();
};

/** A receipt is on paper, and the till hasn't heard of it. */
const tillDiesAsTheyPay: Visit = async (service, party) => {
  const { till, waiter, world } = service;
  // Or what the till asks about the kitchen's sheet would get the answer that is meant for the receipt.
  if (!kitchenPrinter(world).state.hasPaper) await bringPaper(service);
  const { memory, next } = fiscalPrinter(world);
  const printed = memory.documents.length;
  await waiter.bringBill(party);
  await waiter.split(party);
  next({ kind: 'mute' });
  await waiter.takeParts(1);
  await expect.poll(() => memory.documents.length, { timeout: 60_000 }).toBe(printed + 1);
  await till.restart();
  await waiter.findReceipt(memory.documents.at(-1)!, memory.serialNumber);
  await waiter.goTo(party.table);
  await waiter.tap('Cassa');
  await waiter.takeParts(party.parts - 1);
};

/** What takes the place of the first order of a table, or of its bill. */
const TROUBLE: Partial<Record<string, { first?: Visit; last?: Visit }>> = {
  V3: { first: tillDiesAsTheyOrder },
  8: { first: tillDiesWhileTheKitchenHasNoPaper },
  2: { last: tillDiesAsTheyPay },
};

const OFFLINE: readonly Happening[] = [
  { at: 350, where: 'network', happens: async ({ till }) => void (till.network = 'off') },
  {
    at: 500,
    where: 'clock',
    async happens({ till, world }) {
      world.faults.clockOffMs = HOUR_MS;
      await till.device.clock.setSystemTime(Date.now() + HOUR_MS);
    },
  },
  { at: 650, where: 'network', happens: async ({ till }) => void (till.network = 'on') },
];

/** All that happens, in its order. Each seed has the parties come and call at other times. */
export function tonight(seed: number): Happening[] {
  const dice = createDice(seed);
  const visits = PARTIES.flatMap((party) => {
    const { table, rounds } = party;
    const { first = order(0), last = pay } = TROUBLE[table] ?? {};
    const calls = [first, ...rounds.slice(1).map((_, index) => order(index + 1)), last];
    const times = calls.map(() => dice.between(0, 1000)).sort((one, other) => one - other);
    return calls.map((visit, index) => ({
      at: times[index]!,
      where: `table ${table}`,
      happens: (service: Service) => visit(service, party),
    }));
  });
  return [...visits, ...OFFLINE].sort((one, other) => one.at - other.at);
}
