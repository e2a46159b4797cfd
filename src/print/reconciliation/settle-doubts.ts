/*
 * Settles a printer's doubtful jobs by reading the documents whose numbers the ledger can't
 * account for. matchBySequence compares these with the day's jobs; what is found gets marked with
 * its number, and what is missing may be printed again. Since a wrong reprint would make a second
 * fiscal document, a sale must pass several checks first: sent within the current day, not too
 * recent, no unclaimed document of the same total, and counters unchanged after a pause. Jobs that
 * fail a check stay in doubt, some of them for another look soon.
 */
import { messageOf } from '../../domain/message-of';
import { addDays } from '../../domain/works/times/calendar-days';
import { log } from '../../platform/log';
import { toFiscalDateDigits } from '../../printers/fiscal/documents/fiscal-date';
import type { RtCounters } from '../../printers/fiscal/readings/records';
import { findGaps } from './judge-counters';
import { matchBySequence, type MatchVerdict, type RtDocument } from './match-documents';
import type { ReconciliationDeps } from './reconciliation';
import { certainlyOpenSince, jobsOf, type RtPeriod } from './rt-period';
import { isInDoubt, type DocumentFingerprint, type RunnerJob } from './runner-job';

/** A sale that was sent less than this ago may be coming out at this moment. */
export const NOT_EMITTED_MIN_AGE_MS = 30_000;
export const SECOND_READING_DELAY_MS = 5000;

export interface SettledDoubts {
  emitted: number;
  guesses: number;
  /** The jobs that print again. */
  requeued: ReadonlySet<string>;
  documentsUnreadable: boolean;
  retrySoon: boolean;
}

/** An amount that nobody knows can't be exceeded. */
export const withOpenVoids = (jobs: readonly RunnerJob[]): RunnerJob[] =>
  jobs.map((job) => (job.kind === 'void' && !job.amountKnown ? { ...job, amountCents: Infinity } : job));

/**
 * These must be equal in both readings for the printer to count as idle. The printer's date and
 * time is left out, as it moves on by itself.
 */
const COUNTERS = ['zNumber', 'lastDoc', 'count', 'totalCents', 'voidCents', 'refundCents'] as const;

/** Decides about the documents that nobody was sure of, by what the printer has. `mayGoOn` fails once somebody prints. */
export async function settleDoubts(
  rt: string,
  period: RtPeriod,
  deps: ReconciliationDeps,
  mayGoOn: () => void,
): Promise<SettledDoubts> {
  const { reading } = period;
  const { zNumber, lastDoc, rtDateTime, serialNumber } = reading;
  const jobs = deps.jobsOn(rt, serialNumber);
  const dayJobs = jobsOf(period, jobs);
  const doubtful = dayJobs.filter(isInDoubt);
  // Without doubtful jobs no gaps are looked for, and so no document is requested from the
  // printer.
  const gaps = doubtful.length > 0 ? findGaps(period.baseline, reading, dayJobs) : [];
  const documents = await readDocuments(rt, gaps, reading, deps, mayGoOn);

  // An empty list and null differ: with no gaps the sales can be judged as not issued, but with
  // unreadable documents nothing is said about them. Voids still go on, because requeue can pass
  // along the document they may already be.
  const verdicts = documents
    ? matchBySequence(asComparable(withOpenVoids(dayJobs), documents), documents, lastDoc)
    : doubtful
        .filter(({ kind, sentAt }) => kind === 'void' && sentAt !== null)
        .map(({ id }): MatchVerdict => ({ id, kind: 'not_emitted' }));
  const emitted = verdicts.filter((verdict) => verdict.kind === 'emitted');
  const unmatched = gaps.filter((gap) => !emitted.some(({ number }) => number === gap));
  // Only a single leftover number can be named as the possible void. With gaps 4 and 7 and a job
  // found as 4, it is 7; with both left over, none is named.
  const [gap] = unmatched.length === 1 ? unmatched : [];
  const unclaimed = (documents ?? []).filter(({ kind, number }) => kind === 'sale' && unmatched.includes(number));
  const fiscalDate = toFiscalDateDigits(rtDateTime) ?? null;

  const settled = { emitted: 0, guesses: 0, retrySoon: false };
  const requeued = new Set<string>();
  const toConfirm: RunnerJob[] = [];
  const openSince = certainlyOpenSince(period, jobs);
  for (const verdict of verdicts) {
    const job = dayJobs.find(({ id }) => id === verdict.id)!;
    if (verdict.kind === 'emitted') {
      if (!isInDoubt(job)) continue;
      const { number, guess } = verdict;
      const document = documents?.find((one) => one.number === number);
      // The document's own date comes first, the reading's date second. An amount is passed only
      // for a void whose amount the ledger lacks.
      const isClosed = deps.markEmitted(job, {
        zNumber,
        number,
        fiscalDate: toFiscalDateDigits(document?.issuedAt) ?? fiscalDate,
        amountCents: job.kind === 'void' && !job.amountKnown && document ? document.fingerprint.totalCents : null,
        serialNumber,
      });
      // A job that couldn't be closed is not counted as found.
      if (!isClosed) continue;
      settled.emitted++;
      if (guess) settled.guesses++;
    } else if (job.status !== 'needs_check') {
      // A completed job without usable numbers did finish, so it is never printed again from here.
      continue;
    } else if (openSince === null || job.sentAt! <= openSince) {
      // It may have come out on the day before: only the paper tells.
      continue;
    } else if (job.kind === 'void') {
      // Voids skip the age check and the second reading that sales go through; the possible
      // document goes along with the job instead.
      deps.requeue(
        job,
        gap === undefined ? null : { zNumber, number: gap, fiscalDate: fiscalDate ?? '', serialNumber },
      );
      requeued.add(job.id);
    } else if (unclaimed.some(({ fingerprint }) => mayBe(job, fingerprint))) {
      // So may a document that fits nobody.
      continue;
    } else if (deps.now().getTime() - Date.parse(job.sentAt!) < NOT_EMITTED_MIN_AGE_MS) {
      // A sale sent 12 seconds ago is below the 30 second limit, so it is left alone and another
      // check is asked for.
      settled.retrySoon = true;
    } else toConfirm.push(job);
  }

  if (toConfirm.length > 0) {
    // One pause serves all waiting sales. If somebody prints meanwhile, mayGoOn throws and none of
    // them is requeued, while the jobs settled above stay settled.
    await deps.sleep(SECOND_READING_DELAY_MS);
    mayGoOn();
    if (await standsStill(rt, reading, deps)) {
      for (const job of toConfirm) {
        deps.requeue(job, null);
        requeued.add(job.id);
      }
    } else settled.retrySoon = true;
  }
  // What prints again is out in a moment.
  const retrySoon = settled.retrySoon || requeued.size > 0;
  return { ...settled, retrySoon, requeued, documentsUnreadable: documents === null };
}

/**
 * Goes by the total alone, so a sale is held back even if items or payment method differ. Without
 * a fingerprint the ledger's amount is used.
 */
const mayBe = ({ fingerprint, amountCents }: RunnerJob, document: DocumentFingerprint) =>
  (fingerprint?.totalCents ?? amountCents) === document.totalCents;

/** Null as soon as one of them can't be read. */
async function readDocuments(
  rt: string,
  gaps: readonly number[],
  { zNumber, rtDateTime }: RtCounters,
  { readDocument }: ReconciliationDeps,
  mayGoOn: () => void,
): Promise<RtDocument[] | null> {
  const today = rtDateTime.slice(0, 10);
  const documents: RtDocument[] = [];
  for (const number of gaps) {
    let document: Awaited<ReturnType<ReconciliationDeps['readDocument']>> = 'not_found';
    // A fiscal day may have begun before midnight.
    for (const date of [today, addDays(today, -1)]) {
      mayGoOn();
      // Yesterday is tried only if today's date found nothing. A failed read gives null, which
      // also ends the search for this number.
      if (document === 'not_found') document = await readDocument(rt, zNumber, number, shortDate(date)).catch(unread);
    }
    // A number found under neither date counts as unreadable too: leaving it out could make an
    // issued sale look as if it had never come out.
    if (document === 'not_found' || document === null) return null;
    documents.push(document);
  }
  return documents;
}

/** Without the internet, for one. The day is closed all the same. */
function unread(error: unknown): null {
  log.info('quadratura: documento della RT non letto', messageOf(error));
  return null;
}

/** "2026-03-05" as "050326". */
const shortDate = (day: string) => day.slice(8, 10) + day.slice(5, 7) + day.slice(2, 4);

/** Where a document doesn't say how it was paid, nobody can go by that. */
function asComparable(jobs: RunnerJob[], documents: readonly RtDocument[]): RunnerJob[] {
  if (!documents.some(({ fingerprint }) => fingerprint.method === 'other')) return jobs;
  return jobs.map((job) =>
    job.fingerprint ? { ...job, fingerprint: { ...job.fingerprint, method: 'other' as const } } : job,
  );
}

async function standsStill(rt: string, before: RtCounters, { readCounters }: ReconciliationDeps): Promise<boolean> {
  const now = await readCounters(rt).catch(() => null);
  // A failed second reading counts as movement, so nothing is reprinted on the strength of the
  // first one alone.
  return now !== null && COUNTERS.every((counter) => now[counter] === before[counter]);
}
