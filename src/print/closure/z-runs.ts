/*
 * Makes printers close their fiscal day and finds out from their counters whether they did. A run
 * notes each printer's number of closures as a target, sends the Zs one after another and leaves
 * the state at `awaiting_reread`; `reread` must then be called from outside until no target is
 * left. A target ends as done, failed, owed for later or dropped. `finish` then reports and,
 * unless the run was a single one, releases the waiting documents or holds them until the next day
 * begins. Progress lives in `record.state`, which the gate reads too.
 */
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { isWithin } from '../fiscal/is-within';
import type { CountedZ } from '../fiscal/operations/counted-z';
import type { ClosureState, ZPurpose, ZTarget } from './closure-state';
import { withAll, without, type ClosureWorks } from './closure-works';

/** A printer has counted its Z by then. */
export const Z_REREAD_DELAY_MS = 5000;
/**
 * `send` counts an attempt before the command goes out, so a Z that ends in an error counts as
 * well. A printer whose counters still show an open day after the third is settled as failed.
 */
const Z_MAX_ATTEMPTS = 3;
/** Nobody waits longer for a printer that doesn't answer after its Z. */
const Z_SILENCE_MS = 60_000;

export type ZRuns = ReturnType<typeof createZRuns>;

/** Closes the printers' day. What a printer answers to its Z proves nothing: only its counters do. */
export function createZRuns({ deps, record, readings, reports, read }: ClosureWorks) {
  const { db, now } = deps;
  const nowIso = () => now().toISOString();

  function changeTarget(rt: string, change: (target: ZTarget) => ZTarget): void {
    const { zTargets } = record.state;
    record.change({ zTargets: { ...zTargets, [rt]: change(zTargets[rt]!) } });
  }

  /** `closuresBefore`: of each printer that is to be closed. */
  async function run(closuresBefore: Readonly<Record<string, number>>, purpose: ZPurpose): Promise<void> {
    const { phase, holdSince, resume } = record.state;
    const isUnderWay = phase === 'closing' || phase === 'awaiting_reread';
    const targets = Object.entries(closuresBefore);
    // `resume` is the phase that a run of purpose `single` goes back to. A run begun while another
    // is under way keeps the value noted earlier, since the present phase no longer tells where
    // things stood.
    record.change({
      resume: isUnderWay ? resume : phase === 'holding' || holdSince !== null ? 'holding' : 'idle',
      zPurpose: purpose,
      zDone: [],
      zFailed: [],
      zTargets: Object.fromEntries(targets.map(([rt, before]) => [rt, { closuresBefore: before, attempts: 0 }])),
      phase: targets.length > 0 ? 'closing' : phase,
    });
    if (targets.length === 0) return finish();
    deps.gateChanged();
    await sendAll(Object.keys(closuresBefore));
  }

  /** Those that don't answer owe their Z. Answers which. */
  async function closeAll(purpose: 'schedule' | 'forced'): Promise<string[]> {
    // When a closure is due for `nwp`, only printers that need closing get a Z, and silent ones
    // are returned without owing one. A forced run, or one for the schedule, closes each printer
    // that has documents; a count of 0 gets no Z in either case.
    const isDemanded = record.state.closeDue === 'nwp' && purpose === 'schedule';
    const closuresBefore: Record<string, number> = {};
    const silent: string[] = [];
    for (const { id } of deps.printers()) {
      const counters = await read(id).catch(() => null);
      if (!counters) silent.push(id);
      // In the middle of service nobody else's day ends.
      else if (counters.count > 0 && (counters.needsClosure || !isDemanded)) closuresBefore[id] = counters.closures;
    }
    if (!isDemanded) record.change({ owedZ: withAll(record.state.owedZ, silent) });
    await run(closuresBefore, purpose);
    return silent;
  }

  async function sendAll(rts: readonly string[]): Promise<void> {
    for (const rt of rts) await send(rt);
    record.change({ phase: 'awaiting_reread', zSentAt: nowIso() });
  }

  async function send(rt: string): Promise<void> {
    changeTarget(rt, (target) => ({ ...target, attempts: target.attempts + 1 }));
    const { closuresBefore } = record.state.zTargets[rt]!;
    // Lets `reread` tell `noteClosed` that this Z is recorded already, so that it isn't recorded
    // twice.
    const onRecorded = () => changeTarget(rt, (target) => ({ ...target, recorded: true }));
    try {
      await deps.zReport(rt, { closuresBefore, onRecorded });
    } catch (error) {
      log.warn('chiusura automatica: la Z ha risposto con un errore, si rilegge', rt, messageOf(error));
    }
  }

  async function reread(): Promise<void> {
    const again: string[] = [];
    for (const [rt, { closuresBefore, attempts, recorded, silentSince = nowIso() }] of Object.entries(
      record.state.zTargets,
    )) {
      if (!deps.printers().some(({ id }) => id === rt)) {
        dropTarget(rt);
        continue;
      }
      const counters = await read(rt).catch((error: unknown) => {
        log.warn('chiusura automatica: rilettura dopo la Z non riuscita', rt, messageOf(error));
        return null;
      });
      if (!counters) {
        // The first silence is stored with the target and kept, so the minute runs from it and not
        // from the latest try: silent since 02:00:00, a printer is still a target at 02:00:55 and
        // owes its Z at 02:01:05.
        if (isWithin(Z_SILENCE_MS, Date.parse(silentSince), now().getTime())) {
          changeTarget(rt, (target) => ({ ...target, silentSince }));
        } else dropTarget(rt, { owedZ: withAll(record.state.owedZ, [rt]) });
        continue;
      }
      // With 41 closures before, 42 now proves the Z. A count of 0 without a new closure ends the
      // target too, but there is no Z to record, so `noteClosed` gets null.
      const isMade = counters.closures > closuresBefore;
      if (isMade || counters.count === 0) {
        noteClosed(rt, isMade ? counters : null, { isRecorded: recorded });
        settle(rt, 'zDone');
      } else if (attempts < Z_MAX_ATTEMPTS) again.push(rt);
      else settle(rt, 'zFailed');
    }
    if (again.length > 0) {
      // A till that goes dark now must give this Z its time as well, or it would send another.
      record.change({ phase: 'closing', zSentAt: null });
      await sendAll(again);
    } else if (Object.keys(record.state.zTargets).length > 0) {
      record.change({ phase: 'awaiting_reread', zSentAt: nowIso() });
    } else await finish();
  }

  function dropTarget(rt: string, changes: Partial<ClosureState> = {}): void {
    const { [rt]: _dropped, ...zTargets } = record.state.zTargets;
    // Both go in one change, so a printer that moves to `owedZ` is at no moment missing from both
    // places, and the gate keeps documents off it throughout.
    record.change({ zTargets, ...changes });
  }
  const settle = (rt: string, how: 'zDone' | 'zFailed') => dropTarget(rt, { [how]: [...record.state[how], rt] });

  /** The printer begins a new day. `made` null: it had nothing to close. */
  function noteClosed(rt: string, made: CountedZ | null, { isRecorded = false } = {}): void {
    const { zDoneClosures, zDoneAt, baselines, owedZ } = record.state;
    const { [rt]: _old, ...others } = baselines;
    db.transaction(() => {
      if (made && !isRecorded) deps.recordClose(rt, made);
      record.change({
        zDoneClosures: made ? { ...zDoneClosures, [rt]: made.closures } : zDoneClosures,
        zDoneAt: { ...zDoneAt, [rt]: nowIso() },
        baselines: others,
        owedZ: without(owedZ, rt),
        zFailedAt: null,
      });
    });
  }

  async function finish(): Promise<void> {
    // `zDone` and `zFailed` are left in the state at the end, because `forceZ` reads the failed
    // printers from there for its answer.
    const { zPurpose: purpose, zDone, zFailed, resume, owedZ } = record.state;
    const isFailed = zFailed.length > 0;
    if (zDone.length + zFailed.length > 0) {
      const done = purpose === 'forced' ? 'forced_z' : 'z_done';
      const rows = [
        ...zDone.map((rt) => reports.rowOf(rt, done)),
        ...zFailed.map((rt) => reports.rowOf(rt, 'z_failed')),
        reports.rowOf(null, isFailed ? 'z_failed' : done),
      ];
      await reports.send(rows, { isForced: true });
    }
    // Only now: a till that goes dark while it reports must still know what the Z was for.
    record.change({
      zTargets: {},
      zPurpose: null,
      zSentAt: null,
      owedZ: withAll(owedZ, zFailed),
      // One that is out of paper is closed as soon as it has some.
      zFailedAt: zFailed.some(deps.usable) ? nowIso() : null,
      ...(purpose === 'single' && { phase: resume }),
    });
    // A single run doesn't end the location's day, so it leaves `closedDay` and the hold as they
    // are.
    if (purpose === 'single') return deps.gateChanged();

    const { closeDue, day, closedDay } = record.state;
    record.change({
      closedDay: closeDue === 'schedule' && day !== null ? day : closedDay,
      closeDue: null,
      lastSiteCloseAt: nowIso(),
    });
    if (isReleaseDue()) return releaseAll();
    record.change({ phase: 'holding' });
    deps.gateChanged();
  }

  /** Whether the next day has begun. */
  function isReleaseDue(): boolean {
    // Clock and release time are texts of the same form, so they sort by time: 2026-03-05T23:57:00
    // comes before 2026-03-06T00:00:30. While no printer has been read there is no clock, and a
    // hold with a release time stays.
    const { releaseAt } = record.state;
    const clock = readings.clock();
    return releaseAt === null || (clock !== null && clock >= releaseAt);
  }

  function releaseAll(changes: Partial<ClosureState> = {}): void {
    const released = { holdSince: null, releaseAt: null, closeDue: null, day: null, resume: 'idle' } as const;
    record.change({ phase: 'idle', ...released, ...changes });
    // Comes after the state has changed: `mayAdmit` would still refuse documents made since
    // `holdSince`.
    deps.release(null);
    deps.gateChanged();
  }

  return { run, closeAll, reread, noteClosed, isReleaseDue, releaseAll };
}
