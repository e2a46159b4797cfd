/*
 * Plays a house's evenings one after another on a simulated timeline and stops at the first that
 * leaves a problem in the journal. The app's module-wide hooks are set once and ask at the moment
 * of use which device is acting, so many devices share one process. An evening switches the tills
 * on, lets the roamers join, schedules work and troubles, runs to closing, then compares the books
 * until they agree or the night is over.
 */
import { setGraphqlEndpoint } from '../../src/api/execute-graphql';
import { defaultCardTerminalDeps } from '../../src/card/terminal/connect-over-tcp';
import { setActiveTicketPrinter } from '../../src/sync/gestures/kitchen/ticket-printer';
import { setServerOnlineReader } from '../../src/sync/outbox/server-online';
import { compareBooks } from './books/compare-books';
import { NIGHT, work } from './evening';
import { carry } from './lines/line';
import { carryNews } from './lines/news';
import { carryNotices } from './lines/notices';
import { FIRST_OPENING, openHouse, type House, type HousePlan } from './open-house';
import { createPrintJobLine } from './lines/print-jobs';
import { replacing } from './clockwork/replacing';
import type { Device } from './roaming';
import { ALL_TROUBLES, TROUBLES } from './troubles/troubles';
import { DAY, HOUR, type Actor } from './clockwork/timeline';
import { changeClock, changeWeather, cutInternet, giveTrouble, type Opening } from './lines/weather';

/** The hub closes the fiscal day before midnight, after the last guests. */
const FIRST_CLOSING = FIRST_OPENING + 3 * HOUR;

export async function serveEvenings(plan: HousePlan): Promise<void> {
  const house = openHouse(plan);
  const { timeline, journal, cloud, tills, evenings, hours, onEvening } = house;
  // Actor and device are matched by name alone, and a roamer is found only once its join has
  // resolved.
  const deviceOf = ({ name }: Actor): Device => [...tills, ...house.roamers].find((device) => device.name === name)!;
  const atWork = () => deviceOf(timeline.acting());
  // A cut of the house's line comes before a device's own faults and spares those on the road.
  // house.internet is read anew on each call, because every evening puts another one there.
  const isCut = (device: Device, query: string) =>
    !device.isOnTheRoad && house.internet.isCut() ? ({ kind: 'cut' } as const) : device.faults.of(query);
  const lineOf = (actor: Actor) => ({
    faultOf: (query: string) => isCut(deviceOf(actor), query),
    delayMs: () => house.dice.between(5, 400),
  });

  setGraphqlEndpoint('https://cloud.test/graphql', { getIdToken: async () => house.idTokenOf(atWork().userId) });
  setActiveTicketPrinter((ticket) => atWork().printTicket!(ticket));
  setServerOnlineReader(() => atWork().isOnline?.() ?? true);
  const service = async () => {
    for (const till of tills) {
      carryNews(timeline, cloud, till, house.dice.another(), (query) => isCut(till, query) !== null);
    }
    for (let evening = 0; evening < evenings && journal.problems.length === 0; evening++) {
      // Closing falls at the same distance from one day to the next and the opening is counted
      // back from it: with no days closed, 5 hours of service open the first evening 2 hours
      // before FIRST_OPENING, and 3 hours exactly then.
      const openingAt = FIRST_CLOSING + (evening + house.daysClosed) * DAY - hours * HOUR;
      await timeline.runUntil(openingAt);
      journal.turnPage();
      house.cards.turnPage();
      await serveEvening(house);
      if (journal.problems.length === 0) onEvening(new Date(openingAt).toISOString().slice(0, 10));
    }
  };
  const { connect } = house.cards;
  const fetch = carry(timeline, cloud, lineOf);
  await replacing(defaultCardTerminalDeps, { connect }, () => replacing(globalThis, { fetch }, service));
  setActiveTicketPrinter(null);
  setServerOnlineReader(() => true);
}

async function serveEvening(house: House): Promise<void> {
  const { timeline, cloud, cards, dice, fiscal, hours, joins, shifts, staff, tills, roamers } = house;
  const openedAt = timeline.now();
  const closing = openedAt + hours * HOUR;
  const until = closing + NIGHT;
  const opening: Opening = { timeline, dice, closing };
  const isCut = cutInternet(opening);
  const hearTill = createPrintJobLine({ timeline, cloud, tills, dice: dice.another(), isDown: isCut, until });
  const stopNotices = carryNotices({ timeline, cloud, tills, dice: dice.another(), isDown: isCut });
  house.internet = { isCut, hearTill };
  // After an evening that ended with a till away this is still set, and the older start is kept. A
  // machine with 4 closures in its memory is on fiscal day 5.
  const uncompared = (house.uncompared ??= {
    since: openedAt,
    fiscalDays: fiscal.machines.map(({ memory }) => memory.closures + 1),
  });

  for (const till of tills) {
    till.switchOn();
    if (staff) till.protect();
  }
  // Each join gets a copy of the house as it is now, so this evening's internet must have been set
  // before.
  for (const join of joins) roamers.push(await join({ ...house, dice: dice.another() }));
  const ledgers = () => tills.flatMap((till) => till.file() ?? []);
  const isInKitchen = (dish: string) => house.kitchen.timesOrdered(dish) > 0;
  const colleagues = { ledgers, cloud, isInKitchen, printedAgain: new Map<string, number>() };
  for (const shift of shifts) work({ ...opening, fiscal, cards, colleagues }, shift);
  for (const roamer of roamers) {
    const itsOwn = { ...opening, dice: dice.another() };
    changeWeather(itsOwn, roamer);
    changeClock(itsOwn, roamer);
  }
  for (const trouble of ALL_TROUBLES) {
    // Who goes without one has the same luck with the others.
    const itsOwn = { ...opening, dice: dice.another() };
    if (house.troubles.includes(trouble)) TROUBLES[trouble](itsOwn, house);
  }
  for (const machine of fiscal.machines) giveTrouble({ ...opening, dice: dice.another() }, machine);
  await timeline.runUntil(closing);
  for (const device of [...tills, ...roamers]) device.protect();

  // By then every battery is charged. Nobody stays up once all tell the same.
  const complaints = () => compareBooks(house, uncompared);
  let now = closing + HOUR;
  let isAgreed;
  do {
    // The first look comes an hour and a quarter after closing, the next ones a quarter of an hour
    // apart.
    await timeline.runUntil((now += HOUR / 4));
    // One step of a fresh generator is enough: if it is done at once, there was no complaint.
    isAgreed = complaints().next().done;
  } while (!isAgreed && now < until);
  if (!isAgreed) for (const { who, problem } of complaints()) house.journal.complain(who, problem);
  if (!tills.some((till) => till.isAway())) house.uncompared = null;
  stopNotices();
  // The list is emptied as they close, so the next evening's joins start from none.
  for (const roamer of roamers.splice(0)) roamer.close();
  // Going home needs the till's app, hence before the tills are switched off.
  for (const { till, waiter } of shifts) waiter.goHome(till.app()!);
  for (const till of tills) till.switchOff();
}
