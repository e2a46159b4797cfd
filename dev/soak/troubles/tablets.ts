import { ledgerFailed, ledgerNeedsCheck, ledgerQueued } from '../../../src/print/ledger/ledger-reads';
import { houseInstant } from '../../../src/store/server-clock';
import {
  noteTakeOver,
  readTerminalClaimLost,
  writeTerminalClaimLost,
} from '../../../src/store/settings/session-choice';
import type { Cloud } from '../../cloud/cloud';
import type { KitchenPaper } from '../books/kitchen-paper';
import type { CardCorner } from '../cards/card-corner';
import { HOUR, HOUSE_CLOCK, MINUTE, SECOND } from '../clockwork/timeline';
import { NIGHT, type Shift } from '../evening';
import { attendTo } from '../fiscal/cashier';
import { rollsOf, SPARE, type FiscalCorner } from '../house';
import type { Opening } from '../lines/weather';
import { settleCharges } from '../people/card';
import { createRefusalDesk } from '../people/settle-refusals';
import { withDevice } from '../people/with-device';
import type { Till } from '../till';

interface Place {
  cloud: Cloud;
  fiscal: FiscalCorner;
  cards: CardCorner;
  kitchen: Pick<KitchenPaper, 'timesOrdered'>;
  shifts: readonly Shift[];
  /** Of two tablets of one till, the one that is the till stands first. */
  tills: Till[];
  journal: { note(who: string, ...facts: unknown[]): void };
}

const hasUnprinted = ({ db }: { db: Parameters<typeof ledgerFailed>[0] }) =>
  ledgerFailed(db).length + ledgerNeedsCheck(db).length + ledgerQueued(db).length > 0;

/**
 * A tablet breaks in the middle of service and the spare one becomes its till, as it was left in the drawer. The broken one
 * comes back within the evening, with money, receipts and dishes that nobody else has heard of; on other evenings the one that
 * isn't used stays off. Whatever only the other could print has it put back in its place at night.
 */
export function replaceTablet({ timeline, dice, closing }: Opening, place: Place): void {
  const { cloud, fiscal, cards, kitchen, shifts, tills, journal } = place;
  const tablets = () => tills.filter(({ terminalId }) => terminalId === SPARE.terminalId) as [Till, Till];
  const untilNight = closing + HOUR - timeline.now();
  const colleagues = {
    ledgers: () => tills.flatMap((till) => till.file() ?? []),
    cloud,
    isInKitchen: (dish: string) => kitchen.timesOrdered(dish) > 0,
    printedAgain: new Map<string, number>(),
  };
  const settleRefusals = createRefusalDesk((...facts) => journal.note('spare tablet', ...facts));

  /** Goes on until the tablet has written it down, or is the till again before it could hear that it wasn't. */
  function makeSure(tablet: Till, isLost: boolean, then = () => {}): void {
    if (isLost && tablets()[0] === tablet) return;
    const app = tablet.app();
    if (app && readTerminalClaimLost(app.db) === isLost) return then();
    withDevice(timeline, tablet, ({ db }) =>
      db.transaction(() => {
        writeTerminalClaimLost(db, isLost);
        if (!isLost) noteTakeOver(db, houseInstant());
      }),
    );
    timeline.after(10 * SECOND, HOUSE_CLOCK, () => makeSure(tablet, isLost, then));
  }

  let isSwapping = false;
  function swap(): void {
    if (isSwapping) return;
    isSwapping = true;
    const [before, next] = tablets();
    makeSure(next, false, () => {
      isSwapping = false;
      // Yesterday's swap waited for it, too.
      if (tablets()[0] === next) return;
      journal.note('house', `${next.name} takes the place of ${before.name}`);
      const [one, other] = [tills.indexOf(before), tills.indexOf(next)];
      [tills[one], tills[other]] = [next, before];
      shifts.find(({ till }) => till === before)!.till = next;
      // It hears of that once it is back, and has a line.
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

  const [inUse, unused] = tablets();
  const breaksIn = dice.falls(0.5) ? dice.between(MINUTE, closing - timeline.now()) : untilNight;
  timeline.after(SECOND, HOUSE_CLOCK, () => unused.goDark(breaksIn));
  if (breaksIn === untilNight) return;
  timeline.after(breaksIn, HOUSE_CLOCK, () => {
    inUse.goDark(Math.min(dice.between(2, 150) * MINUTE, closing + HOUR - timeline.now()));
    swap();
  });
}
