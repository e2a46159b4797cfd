import { instantToWallClock } from '../../../src/domain/time/wall-clock';
import { readUnsettledJobs } from '../../../src/print/unsettled/unsettled-jobs';
import type { Journal } from '../clockwork/journal';
import { HOUSE_CLOCK, MINUTE, type Timeline } from '../clockwork/timeline';
import { HOUSE } from '../people/menu';
import type { FiscalApp, FiscalTill } from './fiscal-till';
import type { Machine } from './machines';

/** So long a guest may wait before somebody has to be able to say why. */
const UNTOLD = 10 * MINUTE;
/** It may just be on its way. */
const ON_ITS_WAY = 2 * MINUTE;
/** What was left open yesterday is closed by then. */
const SETTLING_IN = 20 * MINUTE;

interface Service {
  timeline: Timeline;
  journal: Journal;
  machine: Machine;
  tills: readonly FiscalTill[];
  opening: number;
  /** When the last guests have paid. */
  until: number;
  /** How many Z reports somebody has made by hand. */
  madeByHand(): number;
}

/** The receipts that wait for a printer here, and of which no list on the till says why. */
function untoldReceipts({ db, stack, hub }: FiscalApp, now: number): string[] {
  const { paused, fiscal } = stack.queue.snapshot();
  if (paused || fiscal.unreachable) return [];
  const fiscalTrouble = stack.fiscalTrouble();
  const till = { locationId: HOUSE, fiscalTrouble, isFiscalHub: hub.isFiscalHub(), heldUp: stack.queue.heldUp() };
  const told = new Set(readUnsettledJobs(db, till).map(({ id }) => id));
  return stack.ledger
    .queued()
    .filter(({ id, kind, jobAt }) => kind === 'receipt' && !told.has(id) && now - Date.parse(jobAt) > UNTOLD)
    .map(({ id }) => id);
}

/** While guests are there, none of them waits and nobody knows why, and no day ends that nobody ends. */
export function watchService({ timeline, journal, machine, tills, opening, until, madeByHand }: Service): void {
  const known = () => machine.memory.closures - madeByHand();
  let closures: number | null = null;
  const watches = tills.map((till) => ({ till, untold: new Map<string, number>() }));

  function look(): void {
    const now = timeline.now();
    if (now >= until) return;
    // The clocks change in March, and the day ends by them.
    const time = instantToWallClock(now, 'Europe/Rome').slice(11);
    const isEnding = time > '23:50' || time < '12:00';
    if (closures !== null && known() > closures && !isEnding)
      journal.complain('house', 'a day was closed in the middle of service');
    closures = known();
    for (const watch of watches) {
      watch.till.at((app) => {
        const since = new Map(untoldReceipts(app, now).map((id) => [id, watch.untold.get(id) ?? now]));
        watch.untold = since;
        for (const [id, at] of since)
          if (now - at === ON_ITS_WAY) journal.complain(app.name, `${id} waits, and nobody is told why`);
      });
    }
    timeline.after(MINUTE, HOUSE_CLOCK, look);
  }
  timeline.after(opening + SETTLING_IN - timeline.now(), HOUSE_CLOCK, look);
}
