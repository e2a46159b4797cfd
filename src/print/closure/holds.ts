import { addDays } from '../../domain/works/times/calendar-days';
import { log } from '../../platform/log';
import type { ClosureWorks } from './closure-works';

/** The printers' clocks may differ a little, and a new day must have begun on each. */
const DAY_BEGINS = 'T00:00:30';

export interface Holds {
  /** Since when somebody tries to close the day for which documents wait, and when they last did. */
  triedSince: number | null;
  finalCheckAt: number | null;
  /** From now on new documents wait for a closure. `clock` is the printers'. */
  start(purpose: 'schedule' | 'nwp', clock: string): void;
}

export function createHolds({ deps, record }: ClosureWorks): Holds {
  const holds: Holds = {
    triedSince: null,
    finalCheckAt: null,

    start(purpose, clock) {
      const day = clock.slice(0, 10);
      const isNightly = purpose === 'schedule' && clock.slice(11, 13) >= '12';
      holds.triedSince = null;
      holds.finalCheckAt = null;
      record.change({
        phase: 'holding',
        holdSince: record.state.holdSince ?? deps.now().toISOString(),
        day,
        closeDue: purpose,
        releaseAt: isNightly ? addDays(day, 1) + DAY_BEGINS : null,
      });
      log.info('chiusura automatica: trattenuta accesa', purpose, clock);
    },
  };
  return holds;
}
