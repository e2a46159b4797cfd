import { copyFileSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setGraphqlEndpoint } from '../../src/api/execute-graphql';
import { syncCatalog } from '../../src/store/catalogue/download/sync-catalog';
import { syncDeliveryZones } from '../../src/store/catalogue/syncs/sync-lists';
import { syncTerminalRouting } from '../../src/store/catalogue/syncs/sync-terminal-routing';
import { openTillDb } from '../../src/store/db/open-till';
import { writeSessionChoice } from '../../src/store/settings/session-choice';
import { setActiveTicketPrinter } from '../../src/sync/gestures/kitchen/ticket-printer';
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
import { attendTo } from './fiscal/cashier';
import { createConversations, type Conversations } from './fiscal/conversations';
import type { Machine } from './fiscal/machines';
import { furnish, machineOf, startMachines, TILLS } from './house';
import { createJournal, type Journal } from './journal';
import { carry } from './line';
import { unlessItDies } from './mortal-db';
import { carryNews } from './news';
import { HOUSE } from './people/menu';
import { createWaiter, type Waiter } from './people/waiter';
import { createPrintJobLine } from './print-jobs';
import { replacing } from './replacing';
import { disputedPaper } from './till-roll';
import { createTill, type RunningApp, type Till } from './till';
import { createTimeline, HOUR, HOUSE_CLOCK, MINUTE, SECOND, type Timeline } from './timeline';

const OPENING = Date.parse('2026-03-06T17:30:00.000Z');
/** Until then every till asks for everything once more. */
const NIGHT = 3 * HOUR;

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
  const conversations = createConversations();
  const timeline = createTimeline(OPENING, conversations.settled);
  const machines = await startMachines(createDice(seed), timeline.now);
  try {
    await makeTillFiles(directory, machines);
    const journal = createJournal(timeline);
    const evening = { directory, seed, hours, machines, conversations };
    await timeline.ruling(() => journal.keeping(() => serve(timeline, journal, evening)));
    return { problems: journal.problems, journal: journal.read };
  } finally {
    for (const { stop } of machines) await stop();
    rmSync(directory, { recursive: true });
  }
}

/** Every till begins the day with the menu on it. */
async function makeTillFiles(directory: string, machines: readonly Machine[]): Promise<void> {
  const marta = executorAs(furnish(createCloud(osteria()), machines), 'marta');
  const [first, ...others] = TILLS.map(({ name }) => join(directory, name));
  const open = (name: string) => {
    const db = openTillDb(name, directory);
    db.exec('PRAGMA synchronous = OFF');
    return db;
  };
  const db = open(TILLS[0].name);
  await syncCatalog(marta, db, HOUSE);
  await syncDeliveryZones(marta, db, HOUSE);
  db.close();
  for (const other of others) copyFileSync(first!, other);
  for (const { name, terminalId } of TILLS) {
    const till = open(name);
    writeSessionChoice(till, { locationId: HOUSE, terminalId, menuId: 'menu' });
    await syncTerminalRouting(marta, till, HOUSE, terminalId);
    till.close();
  }
}

interface Evening {
  directory: string;
  seed: number;
  hours: number;
  machines: readonly Machine[];
  conversations: Conversations;
}

async function serve(timeline: Timeline, journal: Journal, evening: Evening): Promise<void> {
  const { directory, seed, hours, machines, conversations } = evening;
  const closing = OPENING + hours * HOUR;
  const dice = createDice(seed);
  drawIdsFrom(dice.another());
  const cloud = createCloud(osteria(undefined, OPENING), seededClock(dice.between(1, 2 ** 31), timeline.now));
  furnish(cloud, machines);
  const tables = dice.shuffled(tablesOf(cloud).map(({ id }) => id));
  const worksAlone = seed % 2 === 0;

  const tellCloud = async (topic: string) => hearTill(topic);

  const shifts = TILLS.map(({ name, terminalId, userId, manager }, index): Shift => {
    const clockOffMs = someClockOffMs(dice);
    const facts = { name, terminalId, directory, userId, clockOffMs, idTokenOf, conversations, publish: tellCloud };
    const till = createTill(timeline, dice.another(), facts);
    const waiter = createWaiter(dice.another(), {
      // Where they don't keep to their own tables, everybody seats guests at the first ones.
      tables: tables.filter((_, place) => place % TILLS.length === index || (!worksAlone && place < 3)),
      manager,
      worksAlone,
      note: (...facts) => journal.note(name, ...facts),
      complain: (problem) => journal.complain(name, problem),
    });
    return { timeline, dice, till, waiter, machines, closing };
  });
  const tills = shifts.map(({ till }) => till);
  const hearTill = createPrintJobLine(timeline, cloud, tills, dice.another());
  const tillOf = (name: string) => tills.find((till) => till.name === name)!;
  const userAtWork = { getIdToken: async () => idTokenOf(tillOf(timeline.acting().name).userId) };
  setGraphqlEndpoint('https://cloud.test/graphql', userAtWork);
  const lineOf = ({ name }: { name: string }) => ({
    faultOf: tillOf(name).faults.of,
    delayMs: () => dice.between(5, 400),
  });

  setActiveTicketPrinter((ticket) => tillOf(timeline.acting().name).app()!.stack.printTicket(ticket));
  await replacing(globalThis, { fetch: carry(timeline, cloud, lineOf) }, async () => {
    for (const shift of shifts) {
      void carryNews(timeline, cloud, shift.till, dice.another());
      changeWeather(shift);
      changeClock(shift);
      goOnServing(shift);
      goOnAttending(shift);
    }
    for (const machine of machines) giveTrouble(timeline, dice.another(), machine, closing);
    await timeline.runUntil(closing);
    for (const till of tills) till.protect();
    await timeline.runUntil(closing + NIGHT);
  });
  setActiveTicketPrinter(null);
  const files = tills.map((till) => till.app()!.db);
  for (const bill of unpaidBills(cloud, files)) journal.complain('cloud', bill);
  for (const problem of disputedPaper(cloud, files, machines, OPENING)) journal.complain('paper', problem);
  for (const [index, db] of files.entries()) {
    for (const problem of disagreements(cloud, db)) journal.complain(TILLS[index]!.name, problem);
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
  machines: readonly Machine[];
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

/** Now and then an answer of a fiscal printer gets lost, or its paper runs out. */
function giveTrouble(timeline: Timeline, dice: Dice, machine: Machine, closing: number): void {
  timeline.after(dice.between(5, 40) * MINUTE, HOUSE_CLOCK, () => {
    if (timeline.now() >= closing) return;
    if (dice.falls(0.6)) machine.loseNextAnswer();
    else {
      machine.setPaper(false);
      timeline.after(dice.upTo(40) * MINUTE, HOUSE_CLOCK, () => machine.setPaper(true));
    }
    giveTrouble(timeline, dice, machine, closing);
  });
}

function goOnServing(shift: Shift): void {
  const { timeline, dice, closing, waiter } = shift;
  if (timeline.now() >= closing) return;
  atTheTill(shift, waiter.act);
  timeline.after(dice.upTo(120) * SECOND, HOUSE_CLOCK, () => goOnServing(shift));
}

function goOnAttending(shift: Shift): void {
  const { timeline, closing, waiter, machines } = shift;
  const isPatient = timeline.now() < closing;
  timeline.after(isPatient ? 10 * MINUTE : MINUTE, HOUSE_CLOCK, () => {
    atTheTill(shift, waiter.attend);
    atTheTill(shift, (app) => attendTo(app, machineOf(machines), { isPatient }));
    goOnAttending(shift);
  });
}

/** Lets somebody do something at their till, in the till's own time. */
function atTheTill({ timeline, till }: Shift, deed: (app: RunningApp) => void): void {
  const app = till.app();
  if (app) timeline.after(0, app, () => unlessItDies(() => deed(app)));
}
