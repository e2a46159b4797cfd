import type { RtReconciliationInputRow } from '../../api/operations/payments/receipts';
import { countsFrom, findGaps, isOver, sumOfCents } from './judge-counters';
import type { RtCheckOutcome } from './reconciliation';
import { earliest, jobsOf, type RtPeriod } from './rt-period';
import { isConfirmed, isInDoubt, isSent, type RunnerJob } from './runner-job';
import { withOpenVoids, type SettledDoubts } from './settle-doubts';

/** One printer as the check leaves it. */
export interface JudgedPrinter {
  outcome: RtCheckOutcome;
  gaps: readonly number[];
  /** What it has taken since the till counts, by its own word and by the ledger's. */
  rtDelta: number;
  expectedDelta: number;
  row: RtReconciliationInputRow;
}

interface Checked {
  printerId: string;
  period: RtPeriod;
  /** As they are after the doubts were settled. */
  jobs: readonly RunnerJob[];
  doubts: SettledDoubts;
  zDoneClosures: number | undefined;
  heldCount: number;
}

export function judgePrinter({ printerId, period, jobs, doubts, zDoneClosures, heldCount }: Checked): JudgedPrinter {
  const { reading, baseline } = period;
  const { count, totalCents, voidCents, refundCents, closures } = reading;
  const dayJobs = withOpenVoids(jobsOf(period, jobs));
  const from = countsFrom(baseline, reading);
  const gaps = findGaps(baseline, reading, dayJobs);
  // What prints again has only just left, and may have come out after all.
  const mayBeOut = dayJobs.map((job) =>
    doubts.requeued.has(job.id) ? { ...job, status: 'needs_check' as const } : job,
  );
  const inDoubt = dayJobs.filter(isInDoubt);
  const sent = dayJobs.filter(isSent);
  const voids = sent.filter(({ kind }) => kind === 'void');
  const expectedDelta = sumOfCents(sent.filter(({ kind }) => kind === 'sale'));
  const expected = {
    expectedCount: from.count + sent.length,
    expectedTotalCents: from.totalCents + expectedDelta,
    expectedVoidCents: from.voidCents + sumOfCents(voids.filter(({ amountKnown }) => amountKnown)),
  };
  const doubtful = {
    voidAmountUnknown: voids.some(({ amountKnown }) => !amountKnown),
    refundMoved: refundCents !== from.refundCents,
    documentsUnreadable: doubts.documentsUnreadable,
  };
  // It may void a receipt whose amount only the hub before knows. A printer takes back what it has issued, and no more.
  const isAllVoided = doubtful.voidAmountUnknown
    ? voidCents >= expected.expectedVoidCents
    : voidCents === expected.expectedVoidCents;
  const isBalanced =
    gaps.length === 0 &&
    inDoubt.length === 0 &&
    count === expected.expectedCount &&
    totalCents === expected.expectedTotalCents &&
    isAllVoided &&
    !doubtful.refundMoved;
  const outcome = isOver(baseline, reading, mayBeOut) ? 'over' : isBalanced ? 'balanced' : 'unbalanced';

  return {
    outcome: {
      printerId,
      reading,
      outcome,
      inDoubt: inDoubt.length,
      needsCheck: inDoubt.filter(({ status }) => status === 'needs_check').length,
      standing: period.standing,
      firstPrintedAt: earliest(dayJobs.filter(isConfirmed).map(({ printedAt }) => printedAt)),
      foreignZClosures: zDoneClosures !== undefined && zDoneClosures !== closures ? closures : null,
    },
    gaps,
    rtDelta: totalCents - from.totalCents,
    expectedDelta,
    row: {
      printerId,
      rtCheckedAt: reading.rtDateTime,
      zNumber: reading.zNumber,
      rtCount: count,
      rtTotalCents: totalCents,
      rtVoidCents: voidCents,
      rtRefundCents: refundCents,
      ...expected,
      gaps: [...gaps],
      openNeedsCheck: inDoubt.length,
      resolvedEmitted: doubts.emitted,
      resolvedRequeued: doubts.requeued.size,
      resolvedGuess: doubts.guesses,
      heldCount,
      outcome,
      detail: detailOf({ baseline: baseline?.counters, ...doubtful }),
    },
  };
}

/** JSON of what applies; null when nothing does. */
export function detailOf(facts: Record<string, unknown>): string | null {
  const applying = Object.entries(facts).filter(
    ([, fact]) => fact !== undefined && fact !== false && fact !== 0 && !(Array.isArray(fact) && fact.length === 0),
  );
  return applying.length > 0 ? JSON.stringify(Object.fromEntries(applying)) : null;
}

type Amounts = Pick<
  RtReconciliationInputRow,
  | 'rtCount'
  | 'rtTotalCents'
  | 'rtVoidCents'
  | 'rtRefundCents'
  | 'expectedCount'
  | 'expectedTotalCents'
  | 'expectedVoidCents'
  | 'openNeedsCheck'
  | 'resolvedEmitted'
  | 'resolvedRequeued'
  | 'resolvedGuess'
>;

export const NO_AMOUNTS: Amounts = {
  rtCount: 0,
  rtTotalCents: 0,
  rtVoidCents: 0,
  rtRefundCents: 0,
  expectedCount: 0,
  expectedTotalCents: 0,
  expectedVoidCents: 0,
  openNeedsCheck: 0,
  resolvedEmitted: 0,
  resolvedRequeued: 0,
  resolvedGuess: 0,
};

export const sumOfRows = (rows: readonly Amounts[]): Amounts =>
  rows.reduce<Amounts>(
    (sums, row) =>
      Object.fromEntries(
        Object.entries(sums).map(([name, sum]) => [name, sum + row[name as keyof Amounts]]),
      ) as unknown as Amounts,
    NO_AMOUNTS,
  );
