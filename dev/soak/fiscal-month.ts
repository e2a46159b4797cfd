/*
 * Simulates evenings of service on two tills, one cloud and one fiscal printer, and compares their
 * books after each day that was seen through. The cloud, the printer and the till databases are
 * made once and live through all evenings, so what one evening leaves undone is carried into the
 * next. For each evening, serveEvening puts sales, troubles and closing on the timeline and then
 * lets the time run. Problems gather in the journal, and the first evening that has any ends the
 * run.
 */
import { syncCatalog } from '../../src/store/catalogue/download/sync-catalog';
import { FailingDisk } from '../../src/store/db/failing-disk-fixture';
import { openTillDb } from '../../src/store/db/open-till';
import type { LocalDb } from '../../src/store/local-db';
import { seededClock } from '../cloud/clock';
import { createCloud, type Cloud } from '../cloud/cloud';
import { osteria } from '../cloud/demo/osteria';
import { executorAs } from '../cloud/executor-as';
import { openLinks } from '../cloud/orders/receipts/digital-copy';
import { createDice, type Dice } from './clockwork/dice';
import { drawIdsFrom } from './clockwork/drawn-ids';
import { attendTo } from './fiscal/cashier';
import { createConversations } from './fiscal/conversations';
import { createFiscalTill, type FiscalApp, type FiscalTill } from './fiscal/fiscal-till';
import { openDays, type OpenDay } from './fiscal/house-calendar';
import type { Make } from './fiscal/machines';
import { createPrinterPlace, type PrinterPlace } from './fiscal/printer-place';
import { createService, type Service } from './fiscal/service';
import { disputedDay } from './fiscal/three-books';
import { watchService } from './fiscal/watch-service';
import { createJournal, type Journal } from './clockwork/journal';
import { TILLS } from './house';
import { createPrintJobLine } from './lines/print-jobs';
import { HOUSE } from './people/menu';
import { createTimeline, HOUR, HOUSE_CLOCK, MINUTE, SECOND, type Timeline } from './clockwork/timeline';
import { hubOf, isMovingDay, passHubOn } from './troubles/hub';

/** Six in the evening in March: the clocks go forward before the month is over. */
const FIRST_EVENING = Date.parse('2026-03-02T17:00:00.000Z');
const DAY = 24 * HOUR;
const RT = 'porto-rt';
/**
 * Tells writes by their first word, so that a full disk can refuse them and still answer reads.
 */
const WRITES = /^\s*(INSERT|UPDATE|DELETE)/i;
/** The house closes its doors, and its day. */
const LAST_GUESTS = 5.7 * HOUR;
/**
 * This is 354 minutes after opening, twelve after LAST_GUESTS, when the disk has been mended for
 * six.
 */
const CLOSING = 5.9 * HOUR;
const LIGHTS_OUT = 7 * HOUR;

export interface FiscalMonth {
  problems: readonly string[];
  documents: number;
  journal(): string[];
}

/** A month's evenings of service on one make of fiscal printer, the same for the same seed. */
export async function simulateFiscalMonth(make: Make, seed: number, evenings = 30): Promise<FiscalMonth> {
  const conversations = createConversations();
  const timeline = createTimeline(FIRST_EVENING, conversations.settled);
  const journal = createJournal(timeline);
  const machine = await createPrinterPlace(make, timeline.now);
  // The draws below come from these dice or from others taken from them, so adding or moving one
  // can change the rest of a seeded run.
  const dice = createDice(seed);
  drawIdsFrom(dice.another());
  const cloud = openCloud(timeline, dice, machine);
  const disk = new FailingDisk();
  // Both databases open through the same disk, so its failures can hit either till. They outlive
  // the apps: a till that dies starts again on the same file.
  const files = TILLS.slice(0, 2).map(() => openTillDb(':memory:', undefined, disk.open));
  for (const file of files) await syncCatalog(executorAs(cloud, 'marta'), file, HOUSE);
  // The tills get publish before there is a line to hear them. It looks up hearTill at each call,
  // so every evening can put in its own line without making the tills anew.
  let hearTill = (_topic: string): void => {};
  const publish = async (topic: string) => hearTill(topic);
  try {
    await timeline.ruling(() =>
      journal.keeping(async () => {
        const tills = files.map((file, place) => {
          const { terminalId } = TILLS[place]!;
          return createFiscalTill({ timeline, cloud, machine, file, conversations, terminalId, publish });
        });
        const service = createService(cloud, dice.another());
        // A printer that is built into one till takes nothing that is paid at the other.
        const paying = machine.serialLink ? tills.slice(0, 1) : tills;
        const house: House = {
          timeline,
          journal,
          cloud,
          machine,
          disk,
          tills,
          paying,
          files,
          service,
          dice,
          madeByHand: { count: 0 },
        };
        // The first closure number whose books haven't been compared yet.
        let firstOpen = 1;
        for (const plan of openDays(dice.another(), evenings)) {
          // Days are exactly 24 hours here, so the opening stays at 17:00 UTC and falls an hour
          // later on the house's clock once the clocks have gone forward.
          const opening = FIRST_EVENING + plan.day * DAY;
          const until = opening + LIGHTS_OUT;
          const hearing = tills.map(({ terminalId, isCut, app }) => ({
            terminalId,
            // A till whose line is cut looks the same to the cloud's print jobs as one that is
            // off.
            app: () => (isCut() ? null : app()),
          }));
          const jobs = { timeline, cloud, tills: hearing, dice: dice.another(), isDown: () => false, until };
          await timeline.runUntil(opening);
          if (plan.hasNewPrinter) {
            journal.note('house', 'there is a new printer');
            await machine.replace();
            setUpPrinter(cloud, machine);
            // Read after the replacement, because numbering goes on from what the new memory
            // holds: with 0 closures in it, the next day to compare is 1.
            firstOpen = machine.memory.closures + 1;
          }
          hearTill = createPrintJobLine(jobs);
          await serveEvening(house, opening, plan);
          if (journal.problems.length > 0) break;
          // What nobody has had the time for is seen to on the next evening.
          if (plan.endsEarly !== null) continue;
          const { closures } = machine.memory;
          // With firstOpen 4 and closures 5, days 4 and 5 are compared. With closures still 3, day
          // 4 is compared all the same, so a day that nobody closed doesn't slip through. After an
          // evening that ended early firstOpen hasn't moved, and the next full evening covers
          // both.
          for (let zNumber = firstOpen; zNumber <= Math.max(closures, firstOpen); zNumber++) {
            const printer = { id: RT, memory: machine.memory, closes: machine.closes() };
            for (const problem of disputedDay(cloud, files, printer, zNumber)) journal.complain('books', problem);
          }
          firstOpen = closures + 1;
          for (const { id, status } of cloud.state.receipts)
            if (status === 'pending') journal.complain('books', `${id} never came out`);
          if (journal.problems.length > 0) break;
        }
      }),
    );
  } finally {
    // The printer is a real server, so it has to be stopped even when the simulation throws.
    await machine.stop();
  }
  return { problems: journal.problems, documents: machine.memory.documents.length, journal: journal.read };
}

interface House {
  timeline: Timeline;
  journal: Journal;
  cloud: Cloud;
  machine: PrinterPlace;
  disk: FailingDisk;
  tills: readonly FiscalTill[];
  /** Those where guests pay. */
  paying: readonly FiscalTill[];
  files: readonly LocalDb[];
  service: Service;
  dice: Dice;
  /** The Z reports that somebody has made by hand. */
  madeByHand: { count: number };
}

function openCloud(timeline: Timeline, dice: Dice, machine: PrinterPlace): Cloud {
  const cloud = createCloud(osteria(undefined, FIRST_EVENING), seededClock(dice.between(1, 2 ** 31), timeline.now));
  const { locationHubs } = cloud.state;
  setUpPrinter(cloud, machine);
  // On the house's clock 23:57 is 5 hours and 57 minutes after a six o'clock opening: three
  // minutes past CLOSING, and before LIGHTS_OUT.
  const hub = { fiscalHubTerminalId: TILLS[0].terminalId, autoZClosureEnabled: true, autoZClosureTime: '23:57' };
  locationHubs.put({ ...locationHubs.get(HOUSE)!, ...hub });
  openLinks(cloud, machine.documentAt);
  return cloud;
}

function setUpPrinter({ state: { fiscalPrinters } }: Cloud, { record }: PrinterPlace): void {
  fiscalPrinters.put({ ...fiscalPrinters.get(RT)!, ...record });
}

/**
 * Nearly everything is only planned here and happens in the runUntil at the end. Times and numbers
 * of events are drawn while planning, but which till sells or dies is drawn when the moment comes.
 */
async function serveEvening(house: House, opening: number, { endsEarly, hasNewPrinter }: OpenDay): Promise<void> {
  const { timeline, journal, cloud, machine, disk, tills, paying, files, service, dice } = house;
  // Counts from the opening, whatever the time is when it is called.
  const at = (ms: number, run: () => void) => timeline.after(opening + ms - timeline.now(), HOUSE_CLOCK, run);
  const sometime = () => dice.between(HOUR / 2, LAST_GUESTS);
  const tell = (what: string, run: () => void) => () => {
    journal.note('house', what);
    run();
  };

  for (const till of tills) {
    at(0, till.start);
    // A till drops what it is told while no app runs, so the news waits a minute for the app to
    // come up.
    if (hasNewPrinter) at(MINUTE, () => till.at(({ hub }) => hub.onCatalogChanged()));
  }
  for (let sales = dice.between(8, 20); sales > 0; sales--) {
    at(sometime(), () => service.sell(dice.oneOf(paying)));
  }
  for (let voids = dice.between(0, 3); voids > 0; voids--) {
    at(sometime(), () => service.takeBack(opening));
  }
  at(sometime(), tell('an answer gets lost', machine.loseNextAnswer));
  if (dice.falls(0.4)) {
    const out = sometime();
    at(
      out,
      tell('no paper', () => machine.setPaper(false)),
    );
    // Paper is back by LAST_GUESTS at the latest: out at minute 330 and drawn for 30 minutes more,
    // it returns at 342, not 360.
    at(
      Math.min(out + dice.upTo(40) * MINUTE, LAST_GUESTS),
      tell('new paper', () => machine.setPaper(true)),
    );
  }
  for (let faults = dice.between(0, 4); faults > 0; faults--) {
    at(
      sometime(),
      tell('a statement fails', () => disk.failNext(2)),
    );
  }
  if (dice.falls(0.3)) {
    const full = sometime();
    // Only writes are refused, for 1 to 300 seconds.
    at(
      full,
      tell('the disk is full', () => void (disk.refuses = (sql) => WRITES.test(sql))),
    );
    at(
      full + dice.between(1, 300) * 1000,
      tell('there is room again', () => disk.failNext(0)),
    );
  }
  if (dice.falls(0.5)) {
    // The till carries out this many more statements and dies at the one after, in the middle of
    // whatever it was doing. It starts again 90 seconds later.
    const statements = dice.between(1, 3000);
    at(
      sometime(),
      tell('a till will die', () => dice.oneOf(tills).dieSoon(statements)),
    );
  }
  if (isMovingDay(opening)) {
    at(
      sometime(),
      tell('the hub falls silent', () => loseHub(house)),
    );
  }

  // No sheet is ever missing in the kitchen, so attendTo marks the doubtful ones completed. The
  // notes of what was printed again start empty each evening.
  const colleagues = { ledgers: () => files, cloud, isInKitchen: () => true, printedAgain: new Map<string, number>() };
  for (let ms = 10 * MINUTE; ms < LIGHTS_OUT; ms += 10 * MINUTE) {
    at(ms, () => {
      // Nobody has anything printed again, or gives it up, before there is paper.
      for (const till of machine.hasPaper() ? tills : [])
        till.at((app) => attendTo(app, () => [machine.memory], { isPatient: ms < LAST_GUESTS, colleagues }));
      // Asked even when there is no paper, unlike the attending above.
      closeWhenDemanded(house);
    });
  }
  // The count is passed as a function because it goes up during the evening, and a number would be
  // fixed now.
  watchService({ ...house, opening, until: opening + LAST_GUESTS, madeByHand: () => house.madeByHand.count });
  // Takes back a death that hasn't come yet, so that it can't fall into the closing of the day.
  for (const till of tills) at(LAST_GUESTS, till.live);
  // Ends what is left of the disk's troubles. A disk that fills up at LAST_GUESTS has room again
  // within five minutes, so six are enough; when the evening ends early it must be at once, before
  // the closing two minutes later.
  at(LAST_GUESTS + (endsEarly ? 0 : 6 * MINUTE), () => disk.failNext(0));
  if (endsEarly) endEarly(house, at, endsEarly);
  else {
    closeDay(house, at);
    for (const till of tills) at(LIGHTS_OUT, till.switchOff);
  }
  // The extra minute lets the switching off at LIGHTS_OUT still happen.
  await timeline.runUntil(opening + LIGHTS_OUT + MINUTE);
}

/** Its line is cut. It goes on selling, and printing, while another till takes its place. */
function loseHub({ timeline, cloud, tills, paying, service, dice }: House): void {
  const hub = hubOf({ cloud, tills });
  // Begun at LAST_GUESTS, minute 342, the longest silence ends at minute 402, before the lights go
  // out at 420.
  const silentMs = dice.between(5, 60) * MINUTE;
  const meanwhile = (run: () => void) => timeline.after(dice.between(0, silentMs), HOUSE_CLOCK, run);
  hub.cutLine();
  meanwhile(() => passHubOn({ timeline, dice }, { cloud, tills }));
  // With a printer built into one till, the hub may be the till where nobody pays, and then it
  // sells nothing.
  if (paying.includes(hub)) for (let sales = dice.between(1, 5); sales > 0; sales--) meanwhile(() => service.sell(hub));
  timeline.after(silentMs, HOUSE_CLOCK, () => hub.mendLine(dice.between(0, 20) * SECOND));
}

type At = (ms: number, run: () => void) => void;

/** Somebody closes the day by hand, and it counts as made by them. */
const closeByHand =
  ({ machine, madeByHand }: House) =>
  async ({ stack: { closure, fiscal }, hub }: FiscalApp): Promise<void> => {
    // A till that drives no printer leaves the closing to the one that does, so callers may ask
    // every till.
    if (hub.fiscalPrinters.length === 0) return;
    const { closures } = machine.memory;
    const close = () => closure!.manualZ(RT, () => fiscal.zReport(RT)).catch(() => {});
    // Owner and manager both remember it.
    await Promise.all([close(), close()]);
    // Counts what the printer closed, not how often it was asked: from 7 to 8 closures adds one
    // for the two calls, and refused calls add nothing.
    madeByHand.count += machine.memory.closures - closures;
  };

/** Where no till does it by itself, somebody closes the day when everything is out. */
function closeDay(house: House, at: At): void {
  const { tills, machine } = house;
  // Taken while the evening is planned. Any closure after that, even one demanded during service,
  // keeps closeIfOut from making another.
  const { closures } = machine.memory;
  const close = closeByHand(house);
  async function closeIfOut(app: FiscalApp): Promise<void> {
    const { closure, ledger, queue } = app.stack;
    const isOpen = ledger.failed().length + ledger.needsCheck().length + queue.snapshot().pending > 0;
    if (closure!.gate.isActive() || machine.memory.closures > closures || isOpen) return;
    await close(app);
  }
  // Tries run every five minutes from minute 354 to 414, because receipts may still be on their
  // way at the first. A try after a successful one finds the higher count and does nothing.
  for (let ms = CLOSING; ms < LIGHTS_OUT - 5 * MINUTE; ms += 5 * MINUTE) {
    at(ms, () => tills.forEach((till) => till.at(closeIfOut)));
  }
}

/** A printer whose day is too long prints nothing more before its Z. */
function closeWhenDemanded(house: House): void {
  const close = closeByHand(house);
  for (const till of house.tills) {
    till.at((app) => {
      const isDemanded = app.stack.printerReadings().some(({ health }) => health === 'needs_z_closure');
      // Where the gate is active the till is left to close by itself.
      return isDemanded && !app.stack.closure!.gate.isActive() ? close(app) : undefined;
    });
  }
}

/** The last one out switches everything off, though the printer's day may still be open. */
function endEarly(house: House, at: At, how: 'closed' | 'open'): void {
  const { cloud, tills } = house;
  const close = closeByHand(house);
  // The hub is looked up when the time comes, since it may have moved during the evening. Its Z
  // has three minutes before the tills go off; with 'open' nobody closes, and the day goes on into
  // the next evening.
  if (how === 'closed') at(LAST_GUESTS + 2 * MINUTE, () => hubOf({ cloud, tills }).at(close));
  for (const till of tills) at(LAST_GUESTS + 5 * MINUTE, till.switchOff);
}
