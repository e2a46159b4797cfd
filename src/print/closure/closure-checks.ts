import { messageOf } from '../../domain/message-of';
import { DAY_MS } from '../../domain/time/time-zone';
import { addDays } from '../../domain/works/times/calendar-days';
import { log } from '../../platform/log';
import type { ReconciliationDone, RtCheckOutcome } from '../reconciliation/reconciliation';
import { OTHERS_PRINT_MS } from '../fiscal/admission/late-reports';
import { isWithin } from '../fiscal/is-within';
import { createCheckTiming } from './check-timing';
import { withAll, type ClosureWorks } from './closure-works';
import type { Holds } from './holds';
import type { ZRuns } from './z-runs';

/** By then the printers show the Z of another tablet that began at the same moment. */
const OTHERS_CLOSE_MS = 30_000;

/** "blocked" changes nothing; "release" takes the counters as they are. */
type CheckPurpose = 'normal' | 'blocked' | 'release';

export type ClosureChecks = ReturnType<typeof createClosureChecks>;

/** Holds the printers against the ledger, again and again, and before each closure. */
export function createClosureChecks(works: ClosureWorks, holds: Holds, zRuns: ZRuns) {
  const { deps, record, readings, reports, setting } = works;
  const timing = createCheckTiming(works, holds);

  const printerIds = () => deps.printers().map(({ id }) => id);

  async function run(purpose: CheckPurpose): Promise<ReconciliationDone | null> {
    const wasAsked = timing.begin();
    const { baselines, zDoneClosures, zDoneAt, standing, rebaseNext, lastSiteCloseAt, holdSince } = record.state;
    const printers = printerIds();
    const rebaseRts = rebaseNext || purpose === 'release' ? printers : record.state.rebaseRts;
    const checked = await deps
      .check({
        printers,
        baselines,
        zDoneClosures,
        zDoneAt,
        standing,
        rebase: rebaseRts,
        siteSince: lastSiteCloseAt ?? new Date(deps.now().getTime() - DAY_MS).toISOString(),
        holdSince,
        heldCount: deps.heldCount(),
      })
      .catch(async (error: unknown) => {
        log.error('chiusura automatica: controllo non riuscito', messageOf(error));
        if (!timing.hasChecked()) await beginUnchecked(error);
        return null;
      });
    if (checked?.status === 'suspended') timing.noteSuspended();
    if (checked?.status !== 'done') return null;

    keep(checked, rebaseRts);
    const isAnotherHubs = () => mayOthersPrint() || mayBeFormerHubsVoid(checked);
    if (purpose === 'normal' && checked.site === 'over' && isAnotherHubs()) {
      log.warn('chiusura automatica: RT sopra gli attesi dopo un cambio di hub, si prende com’è');
      timing.ask();
      record.change({ rebaseNext: true });
      return run(purpose);
    }
    if (purpose === 'blocked') {
      const rows = checked.rows.map((row) => ({ ...row, outcome: 'blocked' as const }));
      await reports.send(rows, { isForced: wasAsked });
    } else if (purpose === 'normal' && checked.site === 'over') {
      record.change({ resume: holdSince === null ? 'idle' : 'holding', phase: 'blocked_over' });
      deps.gateChanged();
      await reports.send(checked.rows, { isForced: true });
      log.error('chiusura automatica: RT sopra gli attesi, sede bloccata');
    } else {
      await reports.send(checked.rows, { isForced: wasAsked || purpose === 'release' });
      if (purpose === 'normal') oweLeftOpen(checked);
      // Nothing prints on printers that are still off, and the day before may be open there.
      if (!timing.hasChecked() && checked.rts.some(({ reading }) => reading !== null)) begin();
    }
    return checked;
  }

  /**
   * What the printers have too many of may have been sent there by a till that was the hub and still takes itself for it, or
   * by another tablet that sold as this till: either may be without internet for days, whatever was closed since.
   */
  function mayOthersPrint(): boolean {
    const since = new Date(deps.houseNow().getTime() - OTHERS_PRINT_MS).toISOString();
    return deps.hubMovedSince(since) || (record.state.takenOverAt ?? '') > since;
  }

  /** A till that was the hub still voids what it issued then, when a guest gets the money back. */
  const mayBeFormerHubsVoid = ({ rows }: ReconciliationDone) =>
    deps.hubMovedSince(null) &&
    rows.every(({ rtTotalCents, expectedTotalCents }) => rtTotalCents <= expectedTotalCents);

  /** Takes the counters as they are, and lets the location print again. */
  async function release(): Promise<void> {
    record.change({ rebaseNext: true });
    await run('release');
    const { resume, holdSince } = record.state;
    record.change({ phase: resume });
    // What was let go meanwhile for a closure that is under way still belongs to its day.
    deps.release(holdSince);
    deps.gateChanged();
  }

  /** A printer of `rebased` that didn't answer is taken as it is when it does. */
  function keep({ rts, baselines, retrySoon }: ReconciliationDone, rebased: readonly string[]): void {
    const zDoneClosures = { ...record.state.zDoneClosures };
    const zDoneAt = { ...record.state.zDoneAt };
    const standing = { ...record.state.standing };
    for (const { printerId, reading, standing: stands, foreignZClosures } of rts) {
      if (reading) readings.note(printerId, reading);
      if (stands) standing[printerId] = stands;
      if (foreignZClosures === null) continue;
      zDoneClosures[printerId] = foreignZClosures;
      deps.readZReport(printerId);
      delete zDoneAt[printerId];
    }
    const isRead = (id: string) => rts.some(({ printerId, reading }) => printerId === id && reading !== null);
    const rebaseRts = rebased.filter((id) => !isRead(id));
    const closuresBefore = (id: string) => record.state.zDoneClosures[id] ?? record.state.standing[id]?.closures;
    const isClosedByOthers = (id: string) => {
      const closures = rts.find(({ printerId }) => printerId === id)?.reading?.closures;
      return closures !== undefined && closures !== (closuresBefore(id) ?? closures);
    };
    // One that is gone from the list owes nothing any more, nor does one whose day somebody else has closed.
    const owedZ = record.state.owedZ.filter((id) => printerIds().includes(id) && !isClosedByOthers(id));
    const lastCheckAt = deps.now().toISOString();
    record.change({
      baselines,
      zDoneClosures,
      zDoneAt,
      standing,
      owedZ,
      rebaseRts,
      rebaseNext: false,
      lastCheckAt,
    });
    const judged = rts.reduce((sum, { needsCheck }) => sum + needsCheck, 0);
    timing.end(judged, retrySoon);
  }

  /** What was sold since the app started may print. */
  function begin(): void {
    timing.noteFirstCheck();
    deps.release(record.state.holdSince);
    deps.gateChanged();
  }

  async function beginUnchecked(error: unknown): Promise<void> {
    begin();
    const detail = JSON.stringify({ startupCheckFailed: messageOf(error) });
    await reports.send([{ ...reports.rowOf(null, 'unreadable'), detail }], { isForced: true });
  }

  /** The till may have been off when the day was to be closed: its printers owe their Z then. */
  function oweLeftOpen({ rts, baselines }: ReconciliationDone): void {
    const { phase, closeDue, closedDay, owedZ } = record.state;
    const { time } = setting;
    const clock = readings.clock();
    if (clock === null || time === null || phase !== 'idle' || closeDue !== null) return;
    const today = clock.slice(0, 10);
    const day = clock.slice(11, 16) < time ? addDays(today, -1) : today;
    if (day === closedDay) return;
    const moment = `${day}T${time}:00`;
    const hasBegunBefore = ({ printerId, firstPrintedAt }: RtCheckOutcome) => {
      const taken = baselines[printerId];
      const isTakenBefore = taken !== undefined && taken.counters.count > 0 && taken.rtAt < moment;
      return isTakenBefore || (firstPrintedAt !== null && readings.clockAt(firstPrintedAt) < moment);
    };
    const leftOpen = rts.filter((rt) => rt.reading?.count && hasBegunBefore(rt)).map(({ printerId }) => printerId);
    if (leftOpen.length === 0) return;
    log.warn('chiusura automatica: chiusura delle', moment, 'non fatta, si chiude adesso');
    record.change({ owedZ: withAll(owedZ, leftOpen) });
  }

  /** A printer that was left out of a closure is closed as soon as it answers. */
  async function closeOwed({ rts }: ReconciliationDone): Promise<void> {
    const { phase } = record.state;
    if ((phase !== 'idle' && phase !== 'holding') || timing.hasZJustFailed()) return;
    const closuresBefore: Record<string, number> = {};
    for (const { printerId, reading } of rts) {
      if (reading === null || !record.state.owedZ.includes(printerId) || !deps.usable(printerId)) continue;
      if (reading.count > 0) closuresBefore[printerId] = reading.closures;
      else zRuns.noteClosed(printerId, null);
    }
    if (Object.keys(closuresBefore).length > 0) await zRuns.run(closuresBefore, 'single');
    else deps.gateChanged();
  }

  return {
    release,

    /** In a blocked location: the till may learn only now that another was the hub. */
    async runWhileBlocked(): Promise<void> {
      if (mayOthersPrint()) await release();
      else if (timing.isDue()) await run('blocked');
    },

    async runIfDue(): Promise<void> {
      if (!timing.isDue()) return;
      const checked = await run('normal');
      if (checked) await closeOwed(checked);
      // Documents wait for those, and more of them come in all the time.
      else if (record.state.owedZ.length > 0) timing.ask();
    },

    /**
     * Closes the day. What is on its way still comes out, and what can be found out is; but whatever is open after that is a
     * question of its own, and holds up nobody.
     */
    async runFinalIfDue(): Promise<void> {
      const now = deps.now().getTime();
      holds.triedSince ??= now;
      if (!timing.isFinalDue()) return;
      // Whoever was the till or the hub before may not know that it isn't, and closes the day by the same clock.
      const maySomebodyClose = record.state.closeDue === 'schedule' && mayOthersPrint();
      if (maySomebodyClose && isWithin(OTHERS_CLOSE_MS, holds.triedSince, now)) return;
      holds.finalCheckAt = now;
      const checked = await run('normal');
      if (record.state.phase === 'blocked_over') return;
      if (timing.isPatient() && (checked === null || checked.retrySoon || timing.isPrinting())) return;
      await zRuns.closeAll('schedule');
    },

    ask: timing.ask,
    noteBacklog: timing.noteBacklog,
    hasChecked: timing.hasChecked,
  };
}
