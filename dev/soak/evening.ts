/*
 * Plays one person at one till through an evening and the night after it. The work function first
 * hands the till to changeWeather and changeClock, then starts two loops that put themselves back
 * on the timeline, one for serving and one for attending. A third loop closes the fiscal day where
 * the house's machines don't close themselves. The loops share the Evening and the Shift, and each
 * reads the simulated time to know when to stop.
 */
import { printersIDrive } from '../../src/store/catalogue/readers/printers';
import type { CardCorner } from './cards/card-corner';
import { attendTo, type Colleagues } from './fiscal/cashier';
import { machineOf, rollsOf, type FiscalCorner } from './house';
import { settleCharges } from './people/card';
import { HOUSE } from './people/menu';
import type { Waiter } from './people/waiter';
import { withDevice } from './people/with-device';
import type { Till } from './till';
import { HOUR, HOUSE_CLOCK, MINUTE, SECOND } from './clockwork/timeline';
import { changeClock, changeWeather, type Opening } from './lines/weather';

/** Until then every till asks for everything once more, and the fiscal day is closed. */
export const NIGHT = 3 * HOUR;

/** Somebody at their till. */
export interface Shift {
  till: Till;
  waiter: Waiter;
}

interface Evening extends Opening {
  cards: CardCorner;
  fiscal: FiscalCorner;
  colleagues: Colleagues;
}

const DEMANDS_Z = 'needs_z_closure';

/** Somebody serves until the house closes, and sees to what the till asks until the lights go out. */
export function work(evening: Evening, shift: Shift): void {
  changeWeather(evening, shift.till);
  changeClock(evening, shift.till);
  goOnServing(evening, shift);
  goOnAttending(evening, shift);
  if (!evening.fiscal.closesItself) closeFiscalDay(evening, shift);
}

function goOnServing(evening: Evening, shift: Shift): void {
  const { timeline, dice, closing } = evening;
  // The check comes before the deed, so a turn that falls on closing or later does nothing and
  // ends the loop.
  if (timeline.now() >= closing) return;
  withDevice(timeline, shift.till, shift.waiter.act);
  timeline.after(dice.upTo(120) * SECOND, HOUSE_CLOCK, () => goOnServing(evening, shift));
}

function goOnAttending(evening: Evening, shift: Shift): void {
  const { timeline, dice, closing, fiscal, cards, colleagues } = evening;
  const { onLateChange: onRecorded } = shift.waiter;
  // Taken when the round is planned, not when it runs: one planned five minutes before closing
  // runs five minutes after it, still patient, and the rounds after that come every minute.
  const isPatient = timeline.now() < closing;
  timeline.after(isPatient ? 10 * MINUTE : MINUTE, HOUSE_CLOCK, () => {
    if (timeline.now() >= closing + NIGHT) return;
    withDevice(timeline, shift.till, shift.waiter.attend);
    withDevice(timeline, shift.till, (app) => attendTo(app, rollsOf(fiscal.machines), { isPatient, colleagues }));
    withDevice(timeline, shift.till, (app) => settleCharges(app, { cards, dice, isLate: !isPatient, onRecorded }));
    goOnAttending(evening, shift);
  });
}

/** When everything is out, or when a printer takes nothing before, somebody closes the day of the printers that are this till's. */
function closeFiscalDay({ timeline, closing, fiscal }: Evening, shift: Shift): void {
  const machine = machineOf(fiscal.machines);
  const openDays = new Map<string, number>();
  const tryAgain = (): void => {
    if (timeline.now() >= closing + NIGHT - HOUR / 2) return;
    // The next try is planned before this one starts, so a try that fails or still waits for a
    // printer doesn't end the loop.
    timeline.after(5 * MINUTE, HOUSE_CLOCK, tryAgain);
    const { till } = shift;
    withDevice(timeline, till, async ({ db, stack }) => {
      const { closure, fiscal, ledger, queue } = stack;
      const isOpen = ledger.failed().length + ledger.needsCheck().length + queue.snapshot().pending > 0;
      for (const { id } of printersIDrive(db, HOUSE, till.terminalId)) {
        const { memory } = machine(id);
        // The first look at a printer fixes its count of closures. Once the count has moved on,
        // isOver stays false, and only the printer's own demand leads to another Z.
        const before = openDays.get(id) ?? memory.closures;
        openDays.set(id, before);
        const isDemanded = stack.printerReadings().some((its) => its.printerId === id && its.health === DEMANDS_Z);
        const isOver = timeline.now() >= closing + HOUR && !isOpen && memory.closures === before;
        if (memory.day.documents.length === 0 || !(isDemanded || isOver)) continue;
        // A refused Z is dropped here, so the other printers still get their turn and this one is
        // looked at again five minutes later.
        await closure!.manualZ(id, () => fiscal.zReport(id)).catch(() => {});
      }
    });
  };
  tryAgain();
}
