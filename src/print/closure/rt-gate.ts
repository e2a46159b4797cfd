import { isWithin } from '../fiscal/is-within';
import type { ClosureGate } from '../stack/closure-gate';
import type { ClosureChecks } from './closure-checks';
import type { ClosureWorks } from './closure-works';
import { createOpenedPrinters } from './opened-printers';

/** A printer that hasn't printed today may ask for its Z at any moment. */
const PRESEND_FRESH_MS = 60_000;

export interface RtGate extends ClosureGate {
  /** Whether what is known of the printer is enough to print there. */
  isFresh(rt: string): boolean;
  /** Keeps documents off a printer that somebody closes by hand. */
  closingByHand: Set<string>;
}

/** What the closure has to say to whoever prints: it never waits, and never fails. */
export function createClosureGate(works: ClosureWorks, checks: Pick<ClosureChecks, 'hasChecked'>): RtGate {
  const { deps, record, readings, setting } = works;
  const { isActive } = setting;
  const opened = createOpenedPrinters(works);
  const closingByHand = new Set<string>();

  function isFresh(rt: string): boolean {
    const reading = readings.of(rt);
    if (!reading || reading.needsClosure) return false;
    return reading.count > 0 || isWithin(PRESEND_FRESH_MS, reading.at, deps.houseNow().getTime());
  }
  /** The day is closed, and the next begins after midnight. */
  const isBetweenDays = () => {
    const { phase, closeDue, releaseAt } = record.state;
    return phase === 'holding' && closeDue === null && releaseAt !== null;
  };
  const isClosing = (rt: string) => rt in record.state.zTargets || record.state.owedZ.includes(rt);

  return {
    isActive,
    isFresh,
    closingByHand,

    mayAdmit(createdAt) {
      if (!isActive()) return true;
      const { phase, holdSince } = record.state;
      if (phase === 'blocked_over' || !(checks.hasChecked() || deps.claimLost())) return false;
      return holdSince === null || createdAt < holdSince;
    },
    mayPrintOn(rt) {
      if (!isActive()) return true;
      if (record.state.phase === 'blocked_over' || isClosing(rt) || closingByHand.has(rt)) return false;
      return deps.claimLost() || (isFresh(rt) && !isBetweenDays());
    },
    mayOpen(rt) {
      const isShared = deps.printers().some(({ id, terminalId }) => id === rt && terminalId === null);
      return !isActive() || !isShared || opened().has(rt);
    },
    isZPending: (rt) => isActive() && isClosing(rt),
    isOpenToday: (rt) => !isActive() || readings.countOf(rt) > 0,
    noteDocument: readings.noteDocument,
  };
}
