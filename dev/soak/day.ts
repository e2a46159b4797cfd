import { copyFileSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setGraphqlEndpoint } from '../../src/api/execute-graphql';
import { syncCatalog } from '../../src/store/catalogue/download/sync-catalog';
import { syncDeliveryZones } from '../../src/store/catalogue/syncs/sync-lists';
import { openTillDb } from '../../src/store/db/open-till';
import { seededClock } from '../cloud/clock';
import { createCloud, type Cloud } from '../cloud/cloud';
import { osteria } from '../cloud/demo/osteria';
import { executorAs } from '../cloud/executor-as';
import type { Fault } from '../cloud/faults';
import { isLive } from '../cloud/floor/table';
import { signToken } from '../cloud/sign-in/jwt';
import { disagreements, unpaidBills } from './agreement';
import { createDice, type Dice } from './dice';
import { drawIdsFrom } from './drawn-ids';
import { createJournal, type Journal } from './journal';
import { carry } from './line';
import { unlessItDies } from './mortal-db';
import { carryNews } from './news';
import { HOUSE } from './people/menu';
import { createWaiter, type Waiter } from './people/waiter';
import { replacing } from './replacing';
import { createTill, type RunningApp, type Till } from './till';
import { createTimeline, HOUR, HOUSE_CLOCK, MINUTE, SECOND, type Timeline } from './timeline';

const OPENING = Date.parse('2026-03-06T17:30:00.000Z');
/** Until then every till asks for everything once more. */
const NIGHT = 3 * HOUR;

const TILLS = [
  { name: 'sala', userId: 'marta', manager: null },
  { name: 'veranda', userId: 'luca', manager: 'marta' },
  { name: 'bar', userId: 'marta', manager: null },
];

const TROUBLES: readonly Fault[] = [
  { kind: 'cut' },
  { kind: 'lost' },
  { kind: 'stalled' },
  { kind: 'late', ms: 5 * SECOND },
  { kind: 'late', ms: 50 * SECOND },
  { kind: 'refused', code: 'THROTTLED' },
  { kind: 'refused', code: 'UNAUTHENTICATED' },
  { kind: 'refused', code: 'INTERNAL_SERVER_ERROR' },
  { kind: 'status', status: 503 },
];

/** How a till's line is for a while. */
const SPELLS = [
  { rate: 0.02, faults: TROUBLES },
  { rate: 0.02, faults: TROUBLES },
  { rate: 0.3, faults: TROUBLES },
  { rate: 1, faults: [{ kind: 'cut' }] },
] as const;

export interface SimulatedDay {
  problems: readonly string[];
  journal(): string[];
}

/** Nobody seats guests at a table that others push together or share. */
const tablesOf = ({ state }: Cloud) =>
  state.tables.where('locationId', HOUSE).filter((table) => table.kind === 'physical' && isLive(table));

/** An evening of service, the same for the same seed. On even ones everybody keeps to their own tables. */
export async function simulateDay(seed: number, hours = 3): Promise<SimulatedDay> {
  const directory = mkdtempSync(join(tmpdir(), 'soak-'));
  try {
    await makeTillFiles(directory);
    const timeline = createTimeline(OPENING);
    const journal = createJournal(timeline);
    await timeline.ruling(() => journal.keeping(() => serve(timeline, journal, { directory, seed, hours })));
    return { problems: journal.problems, journal: journal.read };
  } finally {
    rmSync(directory, { recursive: true });
  }
}

/** Every till begins the day with the menu on it. */
async function makeTillFiles(directory: string): Promise<void> {
  const [first, ...others] = TILLS.map(({ name }) => name);
  const db = openTillDb(first, directory);
  db.exec('PRAGMA synchronous = OFF');
  const marta = executorAs(createCloud(osteria()), 'marta');
  await syncCatalog(marta, db, HOUSE);
  await syncDeliveryZones(marta, db, HOUSE);
  db.close();
  for (const other of others) copyFileSync(join(directory, first!), join(directory, other));
}

interface Evening {
  directory: string;
  seed: number;
  hours: number;
}

async function serve(timeline: Timeline, journal: Journal, { directory, seed, hours }: Evening): Promise<void> {
  const closing = OPENING + hours * HOUR;
  const dice = createDice(seed);
  drawIdsFrom(dice.another());
  const cloud = createCloud(osteria(undefined, OPENING), seededClock(dice.between(1, 2 ** 31), timeline.now));
  const tables = dice.shuffled(tablesOf(cloud).map(({ id }) => id));
  const worksAlone = seed % 2 === 0;

  const shifts = TILLS.map(({ name, userId, manager }, index): Shift => {
    const clockOffMs = someClockOffMs(dice);
    const till = createTill(timeline, dice.another(), { name, directory, userId, clockOffMs, idTokenOf });
    const waiter = createWaiter(dice.another(), {
      // Where they don't keep to their own tables, everybody seats guests at the first ones.
      tables: tables.filter((_, place) => place % TILLS.length === index || (!worksAlone && place < 3)),
      manager,
      worksAlone,
      note: (...facts) => journal.note(name, ...facts),
      complain: (problem) => journal.complain(name, problem),
    });
    return { timeline, dice, till, waiter, closing };
  });
  const tillOf = (name: string) => shifts.find(({ till }) => till.name === name)!.till;
  const userAtWork = { getIdToken: async () => idTokenOf(tillOf(timeline.acting().name).userId) };
  setGraphqlEndpoint('https://cloud.test/graphql', userAtWork);
  const lineOf = ({ name }: { name: string }) => ({
    faultOf: tillOf(name).faults.of,
    delayMs: () => dice.between(5, 400),
  });

  await replacing(globalThis, { fetch: carry(timeline, cloud, lineOf) }, async () => {
    for (const shift of shifts) {
      void carryNews(timeline, cloud, shift.till, dice.another());
      changeWeather(shift);
      changeClock(shift);
      goOnServing(shift);
      goOnAttending(shift);
    }
    await timeline.runUntil(closing);
    for (const { till } of shifts) till.protect();
    await timeline.runUntil(closing + NIGHT);
  });
  for (const bill of unpaidBills(
    cloud,
    shifts.map(({ till }) => till.app()!.db),
  ))
    journal.complain('cloud', bill);
  for (const { till } of shifts) {
    const { db } = till.app()!;
    for (const problem of disagreements(cloud, db)) journal.complain(till.name, problem);
    db.close();
  }
}

const idTokenOf = (userId: string) =>
  signToken({ sub: userId, token_use: 'id', iat: OPENING / SECOND, exp: (OPENING + 24 * HOUR) / SECOND });

/** Somebody at their till until the house closes. */
interface Shift {
  timeline: Timeline;
  dice: Dice;
  till: Till;
  waiter: Waiter;
  closing: number;
}

function changeWeather(shift: Shift): void {
  const { timeline, dice, closing } = shift;
  const { faults } = shift.till;
  if (timeline.now() >= closing) return faults.stop();
  faults.atRandom({ ...dice.oneOf(SPELLS), seed: dice.between(1, 2 ** 31) });
  timeline.after(dice.upTo(30) * MINUTE, HOUSE_CLOCK, () => changeWeather(shift));
}

/** Half of the clocks are right, and none is off by more than half an hour. */
const someClockOffMs = (dice: Dice) => (dice.falls(0.5) ? dice.between(-30, 30) * dice.upTo(MINUTE) : 0);

function changeClock(shift: Shift): void {
  const { timeline, dice, till, closing } = shift;
  timeline.after(dice.between(20, 90) * MINUTE, HOUSE_CLOCK, () => {
    if (timeline.now() >= closing) return;
    till.setClock(someClockOffMs(dice));
    changeClock(shift);
  });
}

function goOnServing(shift: Shift): void {
  const { timeline, dice, closing, waiter } = shift;
  if (timeline.now() >= closing) return;
  atTheTill(shift, waiter.act);
  timeline.after(dice.upTo(120) * SECOND, HOUSE_CLOCK, () => goOnServing(shift));
}

function goOnAttending(shift: Shift): void {
  const { timeline, closing, waiter } = shift;
  timeline.after(timeline.now() < closing ? 10 * MINUTE : MINUTE, HOUSE_CLOCK, () => {
    atTheTill(shift, waiter.attend);
    goOnAttending(shift);
  });
}

/** Lets somebody do something at their till, in the till's own time. */
function atTheTill({ timeline, till }: Shift, deed: (app: RunningApp) => void): void {
  const app = till.app();
  if (app) timeline.after(0, app, () => unlessItDies(() => deed(app)));
}
