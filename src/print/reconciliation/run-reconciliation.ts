/*
 * Runs one check over the printers, one after the other. For each it reads the counters, derives
 * the period, settles the doubtful jobs and then judges the result; a printer that can't be read
 * is judged from the ledger alone. The printers' results are finally summed up into one verdict
 * and one extra row for the site. Between the steps mayGoOn looks at the print queue, and new
 * activity there ends the whole check as suspended.
 */
import type { RtReconciliationInputRow } from '../../api/operations/payments/receipts';
import type { RtCounters } from '../../printers/fiscal/readings/records';
import { siteBalanced, sumOfCents, type RtBaseline } from './judge-counters';
import { detailOf, judgePrinter, NO_AMOUNTS, sumOfRows, type JudgedPrinter } from './judge-printer';
import type { ReconciliationDeps, ReconciliationInput, ReconciliationResult } from './reconciliation';
import { periodOf } from './rt-period';
import { isInDoubt } from './runner-job';
import { settleDoubts } from './settle-doubts';

/** Somebody prints: the counters move, and the check would judge what is no more. */
class Suspended extends Error {}

/**
 * Compares what each printer has counted since its last closure with what the ledger has sent there, and settles what was in
 * doubt. Fails when a document can't be asked for; what was settled until then stands.
 */
export async function runReconciliation(
  deps: ReconciliationDeps,
  input: ReconciliationInput,
): Promise<ReconciliationResult> {
  // What was already waiting at the start doesn't stop the check, only a queue that grows or a job
  // that runs. With 2 pending at the start, a third one suspends it.
  const { pending } = deps.queue();
  const mayGoOn = () => {
    const queue = deps.queue();
    if (queue.running > 0 || queue.pending > pending) throw new Suspended();
  };
  // A copy, so the input keeps its baselines. An unreadable printer keeps its entry in it
  // unchanged.
  const baselines: Record<string, RtBaseline> = { ...input.baselines };
  const judged: (JudgedPrinter & { tookBaseline: boolean; retrySoon: boolean })[] = [];
  try {
    for (const printerId of input.printers) {
      mayGoOn();
      const reading = await deps.readCounters(printerId).catch(() => null);
      // Asked again after the reading, since a job may have been queued while the printer was
      // answering, and the counters may then be out of date.
      mayGoOn();
      if (!reading) {
        judged.push({ ...judgeUnreadable(deps, input, printerId), tookBaseline: false, retrySoon: false });
        continue;
      }
      judged.push(await checkPrinter(printerId, reading));
    }
  } catch (error) {
    // Jobs that were marked or requeued before this point stay so; the result just carries no
    // verdict and no baselines. Other errors go on to the caller.
    if (error instanceof Suspended) return { status: 'suspended' };
    throw error;
  }

  async function checkPrinter(printerId: string, reading: RtCounters) {
    // A function and not a list, because settleDoubts changes the ledger: the period is built on
    // the jobs before it, the judgement on those after it.
    const jobs = () => deps.jobsOn(printerId, reading.serialNumber);
    const period = periodOf(printerId, reading, jobs(), input, deps);
    const doubts = await settleDoubts(printerId, period, deps, mayGoOn);
    // A period without a baseline means that the stored one, if there was one, belongs to another
    // zNumber, so it is dropped.
    if (period.baseline) baselines[printerId] = period.baseline;
    else delete baselines[printerId];
    const printer = judgePrinter({
      printerId,
      period,
      jobs: jobs(),
      doubts,
      zDoneClosures: input.zDoneClosures[printerId],
      heldCount: input.heldCount,
    });
    return { ...printer, tookBaseline: period.tookBaseline, retrySoon: doubts.retrySoon };
  }

  return { ...judgeSite(deps, input, judged), baselines, retrySoon: judged.some(({ retrySoon }) => retrySoon) };
}

/** Of a printer that doesn't answer only the ledger can tell anything. */
function judgeUnreadable(
  deps: ReconciliationDeps,
  { zDoneAt, heldCount }: ReconciliationInput,
  printerId: string,
): JudgedPrinter {
  // Only doubts since the till's last closure count. A job without a sending time sorts before any
  // closure, so it counts only where no closure is recorded.
  const inDoubt = deps
    .jobsOn(printerId)
    .filter((job) => isInDoubt(job) && (job.sentAt ?? '') >= (zDoneAt[printerId] ?? ''));
  return {
    outcome: {
      printerId,
      reading: null,
      outcome: 'unreadable',
      inDoubt: inDoubt.length,
      needsCheck: inDoubt.filter(({ status }) => status === 'needs_check').length,
      standing: null,
      firstPrintedAt: null,
      foreignZClosures: null,
    },
    gaps: [],
    rtDelta: 0,
    expectedDelta: 0,
    row: {
      ...NO_AMOUNTS,
      printerId,
      rtCheckedAt: deps.now().toISOString(),
      zNumber: null,
      gaps: [],
      openNeedsCheck: inDoubt.length,
      heldCount,
      outcome: 'unreadable',
      detail: null,
    },
  };
}

function judgeSite(
  deps: ReconciliationDeps,
  { siteSince, holdSince, heldCount }: ReconciliationInput,
  judged: readonly (JudgedPrinter & { tookBaseline: boolean })[],
) {
  const idsOf = (printers: readonly JudgedPrinter[]) => printers.map(({ outcome }) => outcome.printerId);
  const readable = judged.filter(({ outcome }) => outcome.reading !== null);
  const unreadable = judged.filter(({ outcome }) => outcome.reading === null);
  // An unreadable printer with open doubts keeps the site from being balanced; one without them is
  // merely named as excluded.
  const doubtful = idsOf(unreadable.filter(({ outcome }) => outcome.inDoubt > 0));
  const excluded = idsOf(unreadable.filter(({ outcome }) => outcome.inDoubt === 0));
  const unsent = deps.unsent(siteSince, holdSince);
  // Voids among the unsent add no amount here, though they still count as open and in the expected
  // number of documents.
  const unsentCents = sumOfCents(unsent.filter(({ kind }) => kind === 'sale'));

  // Unreadable printers stay out of both sums, as there is no reading to set against the ledger.
  const sum = (delta: 'rtDelta' | 'expectedDelta') => readable.reduce((total, printer) => total + printer[delta], 0);
  const verdict = siteBalanced(
    readable.map(({ outcome: { outcome }, gaps }) => ({
      gaps,
      over: outcome === 'over',
      balanced: outcome === 'balanced',
    })),
    sum('rtDelta'),
    sum('expectedDelta') + unsentCents,
  );
  // Matching sums aren't enough while a job is unsent or a doubt can't be checked. This turns only
  // "balanced" into "unbalanced"; "over" stays as it is.
  const isOpen = doubtful.length > 0 || unsent.length > 0;
  const site = verdict === 'balanced' && isOpen ? 'unbalanced' : verdict;

  const rows = judged.map(({ row }) => row);
  const sums = sumOfRows(rows);
  // The site's row has no printerId. Unsent jobs belong to no printer's row, so they are added
  // here: rows expecting 4000 cents and one unsent sale of 750 give 4750.
  const siteRow: RtReconciliationInputRow = {
    ...sums,
    printerId: null,
    rtCheckedAt: readable[0]?.row.rtCheckedAt ?? deps.now().toISOString(),
    zNumber: null,
    expectedCount: sums.expectedCount + unsent.length,
    expectedTotalCents: sums.expectedTotalCents + unsentCents,
    gaps: [],
    heldCount,
    outcome: site,
    detail: detailOf({
      noRtRead: readable.length === 0,
      excluded,
      unreadableInDoubt: doubtful,
      unsent: unsent.length,
      baseline: idsOf(judged.filter(({ tookBaseline }) => tookBaseline)),
    }),
  };
  return {
    status: 'done',
    site,
    rts: judged.map(({ outcome }) => outcome),
    rows: [...rows, siteRow],
  } as const;
}
