import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { isWithin } from '../fiscal/is-within';
import type { ReconciliationDone, ReconciliationInput } from '../reconciliation/reconciliation';
import { withAll, type ClosureWorks } from './closure-works';
import type { Holds } from './holds';
import type { ZRuns } from './z-runs';

export const CHECK_INTERVAL_MS = 900_000;
const EARLY_CHECK_GAP_MS = 120_000;
const BACKLOG_FOR_EARLY_CHECK = 20;
const DAY_MS = 86_400_000;

/** "blocked" changes nothing; "release" takes the counters as they are. */
type CheckPurpose = 'normal' | 'blocked' | 'release';

const nothing = () => false;

export type ClosureChecks = ReturnType<typeof createClosureChecks>;

/** Holds the printers against the ledger, again and again, and before each closure. */
export function createClosureChecks(works: ClosureWorks, holds: Holds, zRuns: ZRuns) {
  const { deps, record, readings, reports } = works;
  let hasChecked = false;
  let isAsked = false;
  let wasSuspended = false;
  let retrySoon = false;
  let startedAt: number | null = null;
  let backlogPeak = 0;
  /** Documents in doubt that no check can tell anything about. */
  let strayCount = 0;

  const now = () => deps.now().getTime();
  const wasWithin = (ms: number, since: string | number | null) =>
    since !== null && isWithin(ms, typeof since === 'string' ? Date.parse(since) : since, now());

  const printerIds = () => deps.printers().map(({ id }) => id);

  async function run(
    purpose: CheckPurpose,
    isAfterClosure: ReconciliationInput['isAfterClosure'] = nothing,
  ): Promise<ReconciliationDone | null> {
    const wasAsked = isAsked;
    isAsked = false;
    wasSuspended = false;
    startedAt = now();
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
        siteSince: lastSiteCloseAt ?? new Date(now() - DAY_MS).toISOString(),
        holdSince,
        heldCount: deps.heldCount(),
        isAfterClosure,
      })
      .catch(async (error: unknown) => {
        log.error('chiusura automatica: controllo non riuscito', messageOf(error));
        if (!hasChecked) await beginUnchecked(error);
        return null;
      });
    if (checked?.status === 'suspended') wasSuspended = true;
    if (checked?.status !== 'done') return null;

    keep(checked, rebaseRts);
    const isAnotherHubs = () => mayBeAnotherHubs(overOnes(checked)) || mayBeFormerHubsVoid(checked);
    if (purpose === 'normal' && checked.site === 'over' && isAnotherHubs()) {
      log.warn('chiusura automatica: RT sopra gli attesi dopo un cambio di hub, si prende com’è');
      isAsked = true;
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
      if (!hasChecked && checked.rts.some(({ reading }) => reading !== null)) begin();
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
  function keep({ rts, baselines, retrySoon: isUnfinished }: ReconciliationDone, rebased: readonly string[]): void {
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
    const lastCheckAt = new Date(now()).toISOString();
    record.change({ baselines, zDoneClosures, zDoneAt, rebaseRts, rebaseNext: false, lastCheckAt });
    const judged = rts.reduce((sum, { needsCheck }) => sum + needsCheck, 0);
    strayCount = Math.max(0, deps.openNeedsCheck() - judged);
    retrySoon = isUnfinished;
    backlogPeak = 0;
  }

  /** What was sold since the app started may print. */
  function begin(): void {
    hasChecked = true;
    deps.release(record.state.holdSince);
    deps.gateChanged();
  }

  async function beginUnchecked(error: unknown): Promise<void> {
    begin();
    const detail = JSON.stringify({ startupCheckFailed: messageOf(error) });
    await reports.send([{ ...reports.rowOf(null, 'unreadable'), detail }], { isForced: true });
  }

  /** Documents wait for the first look at the printers. In a blocked location they wait for somebody to release them. */
  const isAwaited = () => !hasChecked && record.state.phase !== 'blocked_over' && deps.heldCount() > 0;

  function isDue(): boolean {
    const { running, pending } = deps.queue();
    const { lastCheckAt, owedZ } = record.state;
    if (running > 0) return false;
    if (isAsked || isAwaited()) return true;
    if (wasWithin(EARLY_CHECK_GAP_MS, startedAt)) return false;
    if (!hasChecked || readings.clock() === null || !wasWithin(CHECK_INTERVAL_MS, lastCheckAt)) return true;
    if (wasWithin(EARLY_CHECK_GAP_MS, lastCheckAt)) return false;
    return (
      wasSuspended ||
      retrySoon ||
      owedZ.length > 0 ||
      deps.openNeedsCheck() > strayCount ||
      (backlogPeak >= BACKLOG_FOR_EARLY_CHECK && pending === 0)
    );
  }

  /** A printer that was left out of a closure is closed as soon as nothing speaks against it. */
  async function closeOwed({ rts }: ReconciliationDone): Promise<void> {
    const { phase, owedZ, zFailedAt } = record.state;
    if ((phase !== 'idle' && phase !== 'holding') || wasWithin(CHECK_INTERVAL_MS, zFailedAt)) return;
    const ready = rts.filter(({ printerId, outcome }) => owedZ.includes(printerId) && outcome === 'balanced');
    if (ready.length === 0) return;
    const isEmpty = (rt: string) => ready.some(({ printerId, reading }) => printerId === rt && reading!.count === 0);
    record.change({ owedZ: owedZ.filter((rt) => !isEmpty(rt)) });
    const targets = ready.filter(({ printerId }) => !isEmpty(printerId));
    if (targets.length === 0) return deps.gateChanged();
    await zRuns.run(closuresOf(targets), 'single');
  }

  /** Whether some printer takes nothing before its Z: what waits for it can't hold up its closure. */
  const isClosureDemanded = () => deps.printers().some(({ id }) => readings.of(id)?.needsClosure);

  function isFinalDue(): boolean {
    const { running, pending } = deps.queue();
    return (
      running === 0 &&
      (pending === 0 || isClosureDemanded()) &&
      !wasWithin(CHECK_INTERVAL_MS, record.state.zFailedAt) &&
      (isAwaited() || !wasWithin(EARLY_CHECK_GAP_MS, holds.finalCheckAt))
    );
  }

  return {
    release,

    /** In a blocked location: the till may learn only now that another was the hub. */
    async runWhileBlocked(): Promise<void> {
      if (mayBeAnotherHubs(printerIds())) await release();
      else if (isDue()) await run('blocked');
    },

    async runIfDue(): Promise<void> {
      const checked = isDue() ? await run('normal') : null;
      if (checked) await closeOwed(checked);
    },

    /** Closes the day if everything that was sold has been printed and counted. */
    async runFinalIfDue(): Promise<void> {
      if (!isFinalDue()) return;
      holds.finalCheckAt = now();
      const checked = await run('normal', isClosureDemanded() ? deps.isOnItsWay : nothing);
      if (checked?.site !== 'balanced') return;
      record.change({ owedZ: withAll(record.state.owedZ, checked.excluded) });
      await zRuns.run(
        closuresOf(checked.rts.filter(({ reading }) => reading !== null && reading.count > 0)),
        'schedule',
      );
    },

    ask: () => void (isAsked = true),
    noteBacklog(): void {
      const { pending, running } = deps.queue();
      backlogPeak = Math.max(backlogPeak, pending + running);
    },
    /** Whether somebody has looked at the printers since the app started. */
    hasChecked: () => hasChecked,
  };
}

/** Money may be too much on all of them together, and on none alone. */
function overOnes({ rts }: ReconciliationDone): string[] {
  const over = rts.filter(({ outcome }) => outcome === 'over');
  return (over.length > 0 ? over : rts).map(({ printerId }) => printerId);
}

const closuresOf = (rts: ReconciliationDone['rts']) =>
  Object.fromEntries(rts.map(({ printerId, reading }) => [printerId, reading!.closures]));
