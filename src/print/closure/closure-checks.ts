import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { ReconciliationDone, ReconciliationInput } from '../reconciliation/reconciliation';
import { createCheckTiming } from './check-timing';
import { withAll, type ClosureWorks } from './closure-works';
import type { Holds } from './holds';
import type { ZRuns } from './z-runs';

const DAY_MS = 86_400_000;

/** "blocked" changes nothing; "release" takes the counters as they are. */
type CheckPurpose = 'normal' | 'blocked' | 'release';

const nothing = () => false;

export type ClosureChecks = ReturnType<typeof createClosureChecks>;

/** Holds the printers against the ledger, again and again, and before each closure. */
export function createClosureChecks(works: ClosureWorks, holds: Holds, zRuns: ZRuns) {
  const { deps, record, readings, reports } = works;
  const timing = createCheckTiming(works, holds);

  const printerIds = () => deps.printers().map(({ id }) => id);

  async function run(
    purpose: CheckPurpose,
    isAfterClosure: ReconciliationInput['isAfterClosure'] = nothing,
  ): Promise<ReconciliationDone | null> {
    const wasAsked = timing.begin();
    const { baselines, zDoneClosures, zDoneAt, rebaseNext, lastSiteCloseAt, holdSince } = record.state;
    const printers = printerIds();
    const rebaseRts = rebaseNext || purpose === 'release' ? printers : record.state.rebaseRts;
    const checked = await deps
      .check({
        printers,
        baselines,
        zDoneClosures,
        zDoneAt,
        rebase: rebaseRts,
        siteSince: lastSiteCloseAt ?? new Date(deps.now().getTime() - DAY_MS).toISOString(),
        holdSince,
        heldCount: deps.heldCount(),
        isAfterClosure,
      })
      .catch(async (error: unknown) => {
        log.error('chiusura automatica: controllo non riuscito', messageOf(error));
        if (!timing.hasChecked()) await beginUnchecked(error);
        return null;
      });
    if (checked?.status === 'suspended') timing.noteSuspended();
    if (checked?.status !== 'done') return null;

    keep(checked, rebaseRts);
    const isAnotherHubs = () => mayBeAnotherHubs(overOnes(checked)) || mayBeFormerHubsVoid(checked);
    if (purpose === 'normal' && checked.site === 'over' && isAnotherHubs()) {
      log.warn('chiusura automatica: RT sopra gli attesi dopo un cambio di hub, si prende com’è');
      timing.ask();
      record.change({ rebaseNext: true });
      return run(purpose, isAfterClosure);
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
      if (purpose === 'normal') holds.catchUp(checked);
      // Nothing prints on printers that are still off, and the day before may be open there.
      if (!timing.hasChecked() && checked.rts.some(({ reading }) => reading !== null)) begin();
    }
    return checked;
  }

  /** What the printers have too many of may have been sent there by a till that was the hub, or still takes itself for it. */
  const mayBeAnotherHubs = (rts: readonly string[]) =>
    rts.some((id) => deps.hubMovedSince(record.state.zDoneAt[id] ?? null));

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
    for (const { printerId, reading, foreignZClosures } of rts) {
      if (reading) readings.note(printerId, reading);
      if (foreignZClosures === null) continue;
      zDoneClosures[printerId] = foreignZClosures;
      delete zDoneAt[printerId];
    }
    const isRead = (id: string) => rts.some(({ printerId, reading }) => printerId === id && reading !== null);
    const rebaseRts = rebased.filter((id) => !isRead(id));
    const lastCheckAt = deps.now().toISOString();
    record.change({ baselines, zDoneClosures, zDoneAt, rebaseRts, rebaseNext: false, lastCheckAt });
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

  /** A printer that was left out of a closure is closed as soon as nothing speaks against it. */
  async function closeOwed({ rts }: ReconciliationDone): Promise<void> {
    const { phase, owedZ } = record.state;
    if ((phase !== 'idle' && phase !== 'holding') || timing.hasZJustFailed()) return;
    const ready = rts.filter(({ printerId, outcome }) => owedZ.includes(printerId) && outcome === 'balanced');
    if (ready.length === 0) return;
    const isEmpty = (rt: string) => ready.some(({ printerId, reading }) => printerId === rt && reading!.count === 0);
    record.change({ owedZ: owedZ.filter((rt) => !isEmpty(rt)) });
    const targets = ready.filter(({ printerId }) => !isEmpty(printerId));
    if (targets.length === 0) return deps.gateChanged();
    await zRuns.run(closuresOf(targets), 'single');
  }

  return {
    release,

    /** In a blocked location: the till may learn only now that another was the hub. */
    async runWhileBlocked(): Promise<void> {
      if (mayBeAnotherHubs(printerIds())) await release();
      else if (timing.isDue()) await run('blocked');
    },

    async runIfDue(): Promise<void> {
      const checked = timing.isDue() ? await run('normal') : null;
      if (checked) await closeOwed(checked);
    },

    /** Closes the day if everything that was sold has been printed and counted. */
    async runFinalIfDue(): Promise<void> {
      if (!timing.isFinalDue()) return;
      holds.finalCheckAt = deps.now().getTime();
      const checked = await run('normal', timing.isClosureDemanded() ? deps.isOnItsWay : nothing);
      if (checked?.site !== 'balanced') return;
      record.change({ owedZ: withAll(record.state.owedZ, checked.excluded) });
      await zRuns.run(
        closuresOf(checked.rts.filter(({ reading }) => reading !== null && reading.count > 0)),
        'schedule',
      );
    },

    ask: timing.ask,
    noteBacklog: timing.noteBacklog,
    hasChecked: timing.hasChecked,
  };
}

/** Money may be too much on all of them together, and on none alone. */
function overOnes({ rts }: ReconciliationDone): string[] {
  const over = rts.filter(({ outcome }) => outcome === 'over');
  return (over.length > 0 ? over : rts).map(({ printerId }) => printerId);
}

const closuresOf = (rts: ReconciliationDone['rts']) =>
  Object.fromEntries(rts.map(({ printerId, reading }) => [printerId, reading!.closures]));
