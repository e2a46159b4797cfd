import type { RtCounters } from '../../printers/fiscal/readings/records';
import { isConfirmed, isSent, type RunnerJob } from './runner-job';

/** Where a printer's counters stood when everything up to there was taken as it was. */
export interface RtBaseline {
  counters: BaselineCounters;
  at: string;
  /** The same by the printer's clock, which is right when the till's isn't. */
  rtAt: string;
}

export type BaselineCounters = Pick<
  RtCounters,
  'zNumber' | 'lastDoc' | 'count' | 'totalCents' | 'voidCents' | 'refundCents'
>;

type Reading = Pick<RtCounters, 'zNumber' | 'lastDoc' | 'count' | 'totalCents' | 'voidCents'>;

const NOTHING_YET: Omit<BaselineCounters, 'zNumber'> = {
  lastDoc: 0,
  count: 0,
  totalCents: 0,
  voidCents: 0,
  refundCents: 0,
};

/** From where the day counts: a baseline of another day says nothing about this one. */
export const countsFrom = (baseline: RtBaseline | null, { zNumber }: Pick<Reading, 'zNumber'>) =>
  baseline?.counters.zNumber === zNumber ? baseline.counters : NOTHING_YET;

/** The printer's documents that nobody in the ledger accounts for. */
export function findGaps(baseline: RtBaseline | null, reading: Reading, jobs: readonly RunnerJob[]): number[] {
  const { zNumber, lastDoc } = reading;
  const known = new Set(jobs.filter((job) => isConfirmed(job) && job.zRepNumber === zNumber).map(numberOf));
  const gaps: number[] = [];
  for (let number = countsFrom(baseline, reading).lastDoc + 1; number <= lastDoc; number++) {
    if (!known.has(number)) gaps.push(number);
  }
  return gaps;
}

const numberOf = ({ fiscalNumber }: RunnerJob) => fiscalNumber;

export const sumOfCents = (jobs: readonly RunnerJob[]): number =>
  jobs.reduce((sum, { amountCents }) => sum + amountCents, 0);

/** Whether the printer has issued more than all that may have been sent to it: somebody else prints there as well. */
export function isOver(baseline: RtBaseline | null, reading: Reading, jobs: readonly RunnerJob[]): boolean {
  const { zNumber, count, totalCents, voidCents } = reading;
  const from = countsFrom(baseline, reading);
  const sent = jobs.filter(
    (job) =>
      isSent(job) &&
      (job.zRepNumber === null || job.zRepNumber === zNumber) &&
      !(isConfirmed(job) && job.fiscalNumber <= from.lastDoc),
  );
  const ofKind = (wanted: RunnerJob['kind']) => sent.filter(({ kind }) => kind === wanted);
  return (
    count - from.count > sent.length ||
    totalCents - from.totalCents > sumOfCents(ofKind('sale')) ||
    voidCents - from.voidCents > sumOfCents(ofKind('void'))
  );
}

interface JudgedRt {
  gaps: readonly number[];
  over: boolean;
  balanced: boolean;
}

/** The printers that could be read, and the money that they and the ledger have. */
export function siteBalanced(
  rts: readonly JudgedRt[],
  rtDelta: number,
  expectedDelta: number,
): 'over' | 'unbalanced' | 'balanced' {
  if (rtDelta > expectedDelta || rts.some(({ over }) => over)) return 'over';
  const allAgree = rts.length > 0 && rts.every(({ balanced, gaps }) => balanced && gaps.length === 0);
  return allAgree && rtDelta === expectedDelta ? 'balanced' : 'unbalanced';
}
