import { addDays } from '../../domain/works/times/calendar-days';
import { log } from '../../platform/log';
import type { ReconciliationDone } from '../reconciliation/reconciliation';
import type { ClosureWorks } from './closure-works';

/** The printers' clocks may differ a little, and a new day must have begun on each. */
const DAY_BEGINS = 'T00:00:30';

export interface Holds {
  /** When somebody last tried to close the day for which documents wait. */
  finalCheckAt: number | null;
  /** From now on new documents wait for a closure. `clock` is the printers'. */
  start(purpose: 'schedule' | 'nwp', clock: string, since?: string): void;
  /** The till may have been off when the day was to be closed: then it is closed now. */
  catchUp(checked: Pick<ReconciliationDone, 'rts'>): void;
}

export function createHolds({ deps, record, readings, setting }: ClosureWorks): Holds {
  const holds: Holds = {
    finalCheckAt: null,

    start(purpose, clock, since = deps.now().toISOString()) {
      const day = clock.slice(0, 10);
      const isNightly = purpose === 'schedule' && clock.slice(11, 13) >= '12';
      holds.finalCheckAt = null;
      record.change({
        phase: 'holding',
        holdSince: record.state.holdSince ?? since,
        day,
        closeDue: purpose,
        releaseAt: isNightly ? addDays(day, 1) + DAY_BEGINS : null,
      });
      log.info('chiusura automatica: trattenuta accesa', purpose, clock);
    },

    catchUp({ rts }) {
      const { phase, closeDue, closedDay } = record.state;
      const { time } = setting;
      const clock = readings.clock();
      if (clock === null || time === null || phase !== 'idle' || closeDue !== null) return;
      const today = clock.slice(0, 10);
      const day = clock.slice(11, 16) < time ? addDays(today, -1) : today;
      if (day === closedDay) return;
      const moment = `${day}T${time}:00`;
      const isLeftOpen = rts.some(
        ({ reading, periodStart }) =>
          reading !== null && reading.count > 0 && periodStart !== null && readings.clockAt(periodStart) < moment,
      );
      if (!isLeftOpen) return;
      log.warn('chiusura automatica: chiusura delle', moment, 'non fatta, si chiude adesso');
      holds.start('schedule', moment, readings.instantOf(moment));
    },
  };
  return holds;
}
