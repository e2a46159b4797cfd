/*
 * Works out where a printer's current fiscal day begins and which jobs belong to it. periodOf
 * combines the reading with what earlier checks left behind: the printer that stood there, the
 * till's last closure and the baseline. jobsOf then picks the day's jobs from that period, and
 * periodOf itself uses it to see whether the ledger knows any of them. certainlyOpenSince gives a
 * stricter instant, for deciding whether a missing document may belong to the day before.
 */
import type { RtCounters } from '../../printers/fiscal/readings/records';
import { countsFrom, type RtBaseline } from './judge-counters';
import type { ReconciliationDeps, ReconciliationInput, StandingPrinter } from './reconciliation';
import { isConfirmed, type RunnerJob } from './runner-job';

/** A printer's current fiscal day, as far as the till can tell it from the ones before. */
export interface RtPeriod {
  reading: RtCounters;
  baseline: RtBaseline | null;
  tookBaseline: boolean;
  /** When the till itself closed the day before; null when somebody else did, or nobody knows. */
  ownZAt: string | null;
  /** Empty when nobody knows. */
  start: string;
  standing: StandingPrinter | null;
}

type Known = Pick<ReconciliationInput, 'baselines' | 'rebase' | 'zDoneClosures' | 'zDoneAt' | 'standing'>;

/**
 * Instants are compared as text, which holds only while they share one ISO format and time zone.
 */
export const latest = (instants: readonly (string | null)[]): string | null =>
  instants.reduce((last, instant) => (instant !== null && (last === null || instant > last) ? instant : last), null);
export const earliest = (instants: readonly (string | null)[]): string | null =>
  instants.reduce(
    (first, instant) => (instant !== null && (first === null || instant < first) ? instant : first),
    null,
  );

export function periodOf(
  rt: string,
  reading: RtCounters,
  jobs: readonly RunnerJob[],
  { baselines, rebase, zDoneClosures, zDoneAt, standing }: Known,
  { now }: Pick<ReconciliationDeps, 'now'>,
): RtPeriod {
  const { zNumber, count, closures, serialNumber } = reading;
  const before = standing[rt] ?? null;
  // A replacement needs both serial numbers; a printer seen for the first time, or one that
  // doesn't tell its number, isn't one.
  const isReplaced = before !== null && serialNumber !== null && before.serialNumber !== serialNumber;
  const first = serialNumber === null ? null : { serialNumber, since: '' };
  const printer = isReplaced ? { serialNumber, since: now().toISOString() } : (before ?? first);
  const stands = printer && { ...printer, closures };
  // An equal closure count means that nobody has closed the day since the till did. If the till
  // recorded 41 and the reading says 42, the last closure was somebody else's.
  const isOwnZLatest = !isReplaced && zDoneClosures[rt] === closures;
  const ownZAt = isOwnZLatest ? (zDoneAt[rt] ?? null) : null;
  // A baseline holds for one zNumber; after a closure it no longer applies.
  const known = baselines[rt]?.counters.zNumber === zNumber ? baselines[rt] : null;
  const closedBefore = jobs.filter((job) => isConfirmed(job) && job.zRepNumber < zNumber);
  // Without a closure of its own, the till takes the last sending of an earlier day as the start.
  // A later baseline moves it forward.
  const startOf = (baseline: RtBaseline | null) =>
    latest([ownZAt ?? latest(closedBefore.map(({ sentAt }) => sentAt)), baseline?.at ?? null]) ?? '';

  const period = { reading, ownZAt, baseline: known, tookBaseline: false, start: startOf(known), standing: stands };
  const isTakenAsItIs =
    isReplaced ||
    rebase.includes(rt) ||
    // The printer has documents of which the ledger knows nothing at all.
    (known === null && count > 0 && !isOwnZLatest && jobsOf(period, jobs).length === 0);
  if (!isTakenAsItIs) return period;
  const { lastDoc, totalCents, voidCents, refundCents } = reading;
  const counters = { zNumber, lastDoc, count, totalCents, voidCents, refundCents };
  const baseline = { counters, at: now().toISOString(), rtAt: reading.rtDateTime };
  return { ...period, baseline, tookBaseline: true, start: startOf(baseline) };
}

/**
 * For a first printer `since` is empty, and no instant sorts before that, so nothing is left out.
 */
const isAnotherPrinters = ({ sentAt }: RunnerJob, standing: StandingPrinter | null) =>
  sentAt !== null && standing !== null && sentAt < standing.since;

/** Those that belong to the day, or may. */
export function jobsOf({ reading, baseline, start, standing }: RtPeriod, jobs: readonly RunnerJob[]): RunnerJob[] {
  const { zNumber } = reading;
  return jobs.filter((job) => {
    if (isAnotherPrinters(job, standing)) return false;
    // Numbers decide for confirmed jobs, the sending time for the others. A job without a time
    // stays in, since nothing rules it out.
    if (isConfirmed(job)) {
      return job.zRepNumber === zNumber && job.fiscalNumber > countsFrom(baseline, reading).lastDoc;
    }
    return (job.zRepNumber ?? zNumber) === zNumber && (job.sentAt === null || job.sentAt >= start);
  });
}

/** The earliest instant of which it is certain that the printer's current day had begun. */
export function certainlyOpenSince(
  { ownZAt, baseline, reading, standing }: RtPeriod,
  jobs: readonly RunnerJob[],
): string | null {
  // This looks at the full list of jobs: a document that the baseline already covers still proves
  // that the day was open.
  const printedToday = jobs.filter(
    (job) => isConfirmed(job) && job.zRepNumber === reading.zNumber && !isAnotherPrinters(job, standing),
  );
  return earliest([ownZAt, baseline?.at ?? null, ...printedToday.map(({ sentAt }) => sentAt)]);
}
