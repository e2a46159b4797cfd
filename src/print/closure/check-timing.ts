import { isWithin } from '../fiscal/is-within';
import type { ClosureWorks } from './closure-works';
import type { Holds } from './holds';

const CHECK_INTERVAL_MS = 900_000;
const EARLY_CHECK_GAP_MS = 120_000;
const BACKLOG_FOR_EARLY_CHECK = 20;
/** A document that was sent right before the closure can be told from one that never came out by then. */
const FINAL_CHECK_GAP_MS = 30_000;
/** What hasn't printed or been settled by then doesn't keep the day open. */
const CLOSURE_PATIENCE_MS = 120_000;

/** Says when the printers are to be held against the ledger again. */
export function createCheckTiming({ deps, record, readings }: ClosureWorks, holds: Holds) {
  let hasChecked = false;
  let isAsked = false;
  let wasSuspended = false;
  let isUnfinished = false;
  let startedAt: number | null = null;
  let backlogPeak = 0;
  /** Documents in doubt that no check can tell anything about. */
  let strayCount = 0;

  const now = () => deps.now().getTime();
  const wasWithin = (ms: number, since: string | number | null) =>
    since !== null && isWithin(ms, typeof since === 'string' ? Date.parse(since) : since, now());

  /** Documents wait for the first look at the printers. In a blocked location they wait for somebody to release them. */
  const isAwaited = () => !hasChecked && record.state.phase !== 'blocked_over' && deps.heldCount() > 0;
  /** Whether some printer takes nothing before its Z: what waits for it can't hold up its closure. */
  const isClosureDemanded = () => deps.printers().some(({ id }) => readings.of(id)?.needsClosure);
  const hasZJustFailed = () => wasWithin(CHECK_INTERVAL_MS, record.state.zFailedAt);
  const isPatient = () => wasWithin(CLOSURE_PATIENCE_MS, holds.triedSince);
  /** Whether something prints, or is about to, that still belongs to the day. */
  function isPrinting(): boolean {
    const { running, pending } = deps.queue();
    return running > 0 || (pending > 0 && !isClosureDemanded());
  }

  return {
    hasZJustFailed,
    isPatient,
    isPrinting,
    /** Whether somebody has looked at the printers since the app started. */
    hasChecked: () => hasChecked,
    noteFirstCheck: () => void (hasChecked = true),
    ask: () => void (isAsked = true),

    noteBacklog(): void {
      const { pending, running } = deps.queue();
      backlogPeak = Math.max(backlogPeak, pending + running);
    },

    /** A check begins; answers whether somebody had asked for it. */
    begin(): boolean {
      const wasAsked = isAsked;
      isAsked = false;
      wasSuspended = false;
      startedAt = now();
      return wasAsked;
    },
    noteSuspended: () => void (wasSuspended = true),
    /** `judged`: the documents in doubt that the check has looked at. */
    end(judged: number, retrySoon: boolean): void {
      strayCount = Math.max(0, deps.openNeedsCheck() - judged);
      isUnfinished = retrySoon;
      backlogPeak = 0;
    },

    isDue(): boolean {
      const { running, pending } = deps.queue();
      const { lastCheckAt, owedZ } = record.state;
      if (running > 0) return false;
      if (isAsked || isAwaited()) return true;
      if (wasWithin(EARLY_CHECK_GAP_MS, startedAt)) return false;
      if (!hasChecked || readings.clock() === null || !wasWithin(CHECK_INTERVAL_MS, lastCheckAt)) return true;
      if (wasWithin(EARLY_CHECK_GAP_MS, lastCheckAt)) return false;
      return (
        wasSuspended ||
        isUnfinished ||
        owedZ.length > 0 ||
        deps.openNeedsCheck() > strayCount ||
        (backlogPeak >= BACKLOG_FOR_EARLY_CHECK && pending === 0)
      );
    },

    /** The check after which the day is closed. */
    isFinalDue(): boolean {
      if (isPrinting() && (isPatient() || deps.queue().running > 0)) return false;
      return isAwaited() || !wasWithin(FINAL_CHECK_GAP_MS, holds.finalCheckAt);
    },
  };
}
