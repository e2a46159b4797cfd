import { ledgerFailed, ledgerNeedsCheck, ledgerQueued } from '../../../src/print/ledger/ledger-reads';
import { houseInstant } from '../../../src/store/server-clock';
import { noteTakeOver, writeTerminalClaimLost } from '../../../src/store/settings/session-choice';
import type { Cloud } from '../../cloud/cloud';
import type { KitchenPaper } from '../books/kitchen-paper';
import type { CardCorner } from '../cards/card-corner';
import { HOUR, HOUSE_CLOCK, MINUTE, SECOND } from '../clockwork/timeline';
import { NIGHT, type Shift } from '../evening';
import { attendTo } from '../fiscal/cashier';
import { rollsOf, spareOf, type FiscalCorner } from '../house';
import { changeWeather, type Opening } from '../lines/weather';
import { settleCharges } from '../people/card';
import { createRefusalDesk } from '../people/settle-refusals';
import { withDevice } from '../people/with-device';
import type { Till } from '../till';
import { dishesUntaken, hubIdIn } from './hub';

interface Place {
  seed: number;
  daysClosed: number;
  cloud: Cloud;
  fiscal: FiscalCorner;
  cards: CardCorner;
  kitchen: Pick<KitchenPaper, 'timesOrdered' | 'leaveToNextHub'>;
  shifts: readonly Shift[];
  /** Of two tablets of one till, the one that is the till stands first. */
  tills: Till[];
  journal: { note(who: string, ...facts: unknown[]): void };
}

const hasUnprinted = ({ db }: { db: Parameters<typeof ledgerFailed>[0] }) =>
  ledgerFailed(db).length + ledgerNeedsCheck(db).length + ledgerQueued(db).length > 0;

/**
 * A tablet breaks in the middle of service and the spare one becomes its till, as it was left in the drawer. The broken one
 * comes back within the evening or after days, on some of which the house may be closed, with money, receipts and dishes that
 * nobody else has heard of; on other evenings the one that isn't used stays off. Whatever only the other could print has it
 * put back in its place at night.
 */
export function replaceTablet(opening: Opening, place: Place): void {
  const { timeline, dice, closing } = opening;
  const { cloud, fiscal, cards, kitchen, shifts, tills, journal } = place;
  const { terminalId } = spareOf(place.seed);
  const tablets = () => tills.filter((till) => till.terminalId === terminalId) as [Till, Till];
  const days = dice.another();
  const untilNight = closing + HOUR - timeline.now();
  const colleagues = {
    ledgers: () => tills.flatMap((till) => till.file() ?? []),
    cloud,
    isInKitchen: (dish: string) => kitchen.timesOrdered(dish) > 0,
    printedAgain: new Map<string, number>(),
  };
  /** The one that is about to become the till. */
  let taking: Till | null = null;
  const isTill = (tablet: Till) => tablet === (taking ?? tablets()[0]);
  const settleRefusals = createRefusalDesk((...facts) => journal.note('spare tablet', ...facts));

  /**
   * Goes on until the tablet has written it down, or is the till again before it could hear that it wasn't: only the cloud
   * tells it that.
   */
  function makeSure(tablet: Till, isLost: boolean, then = () => {}): void {
    if (isLost && (isTill(tablet) || tablet.isAway() || timeline.now() > closing + NIGHT)) return;
    let isDone = false;
    withDevice(timeline, tablet, ({ db, engine }) => {
      if (isLost && !engine.status().online) return;
      if (isLost) writeTerminalClaimLost(db, true);
      else noteTakeOver(db, houseInstant());
      isDone = true;
    });
    timeline.after(10 * SECOND, HOUSE_CLOCK, () => (isDone ? then() : makeSure(tablet, isLost, then)));
  }

  function swap(): void {
    if (taking) return;
    const [before, next] = tablets();
    taking = next;
    makeSure(next, false, () => {
      taking = null;
      // Yesterday's swap waited for it, too.
      if (tablets()[0] === next) return;
      journal.note('house', `${next.name} takes the place of ${before.name}`);
      if (hubIdIn(cloud) === terminalId) kitchen.leaveToNextHub(dishesUntaken(cloud));
      const [one, other] = [tills.indexOf(before), tills.indexOf(next)];
      [tills[one], tills[other]] = [next, before];
      shifts.find(({ till }) => till === before)!.till = next;
      // It hears of that once it is back.
      timeline.after(dice.upTo(5 * MINUTE), HOUSE_CLOCK, () => makeSure(before, true));
    });
  }

  function attend(): void {
    if (timeline.now() >= closing + NIGHT - HOUR / 2) return;
    const [, unused] = tablets();
    const isPatient = timeline.now() < closing;
    withDevice(timeline, unused, ({ db, engine, stack }) => settleRefusals({ db, engine, receipts: stack.receipts }));
    withDevice(timeline, unused, (app) => attendTo(app, rollsOf(fiscal.machines), { isPatient, colleagues }));
    withDevice(timeline, unused, (app) => settleCharges(app, { cards, dice, isLate: !isPatient, onRecorded() {} }));
    if (!isPatient) withDevice(timeline, unused, (app) => void (hasUnprinted(app) && swap()));
    timeline.after(10 * MINUTE, HOUSE_CLOCK, attend);
  }
  attend();

  /** Nobody has a third tablet: until this one is back, the other doesn't break. */
  function awaitReturn(tablet: Till): void {
    if (!days.falls(0.25)) return;
    timeline.after(days.between(0, closing - timeline.now()), HOUSE_CLOCK, () => {
      journal.note('house', `${tablet.name} is back`);
      tablet.bringBack();
      changeWeather({ ...opening, dice: days }, tablet);
      makeSure(tablet, true);
    });
  }

  function sendAway(tablet: Till): void {
    journal.note('house', `${tablet.name} is sent away`);
    tablet.takeAway();
    if (days.falls(0.3)) place.daysClosed += days.between(2, 9);
  }

  const [inUse, unused] = tablets();
  if (unused.isAway()) return awaitReturn(unused);
  makeSure(unused, true);
  const breaksIn = dice.falls(0.5) ? dice.between(MINUTE, closing - timeline.now()) : untilNight;
  timeline.after(SECOND, HOUSE_CLOCK, () => unused.goDark(breaksIn));
  if (breaksIn === untilNight) return;
  timeline.after(breaksIn, HOUSE_CLOCK, () => {
    if (days.falls(0.4)) sendAway(inUse);
    else inUse.goDark(Math.min(dice.between(2, 150) * MINUTE, closing + HOUR - timeline.now()));
    swap();
  });
}
