import { useCallback, useEffect, useState } from 'react';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { iAmFiscalHub } from '../../store/catalogue/readers/tills';
import type { LocalDb } from '../../store/local-db';
import { readSelectedLocationId, readSelectedTerminalId } from '../../store/settings/session-choice';
import type { AlertEntry } from '../../ui/alerts/alert-entry';
import type { PrintStack } from '../stack/print-stack';
import { ACTION_IN_PROGRESS_TEXT, hubControlReason } from '../texts/off-reasons';
import { jobAnswer, type JobAnswerName, type SettlingStack } from './job-answers';
import { UnsettledJobList } from './unsettled-job-list';
import { readUnsettledJobs, type UnsettledJob } from './unsettled-jobs';

const READ_EVERY_MS = 1000;
/** How long the alert says what came of an answer. */
const OUTCOME_SHOWN_MS = 10_000;

/** The printing of this device, while it runs. */
interface Printing {
  db: LocalDb;
  stack: SettlingStack & Pick<PrintStack, 'fiscalTrouble' | 'queue'>;
}

function readJobs({ db, stack }: Printing): UnsettledJob[] {
  const locationId = readSelectedLocationId(db) ?? '';
  const isFiscalHub = iAmFiscalHub(db, locationId, readSelectedTerminalId(db) ?? '');
  return readUnsettledJobs(db, {
    locationId,
    fiscalTrouble: stack.fiscalTrouble(),
    isFiscalHub,
    heldUp: stack.queue.heldUp(),
  });
}

/** Tells of every dish and every receipt that didn't simply come out, and has them printed again. */
export function useUnsettledJobsAlert(printing: () => Printing | null): AlertEntry | null {
  // Kept as one text: a reading that finds the same again draws nothing anew.
  const [found, setFound] = useState('[]');
  const refresh = useCallback(() => {
    const now = printing();
    setFound(JSON.stringify(now ? readJobs(now) : []));
  }, [printing]);
  useEffect(() => {
    let seen: string | null = null;
    const timer = setInterval(() => {
      const now = printing();
      const state = now && `${now.db.changes()} ${now.stack.fiscalTrouble()?.text}`;
      if (state !== seen) refresh();
      seen = state;
    }, READ_EVERY_MS);
    return () => clearInterval(timer);
  }, [printing, refresh]);

  const [outcome, setOutcome] = useOutcome();
  const [isBusy, run] = useOneAtATime();
  const settle = async (name: JobAnswerName, jobId: string) => {
    const now = printing();
    const { label, run: answer } = jobAnswer(name);
    setOutcome(null);
    // It may have been settled since it was drawn.
    const isAsked = now !== null && readJobs(now).some(({ id, answers }) => id === jobId && answers.includes(name));
    const result = isAsked ? await answer(now.stack, jobId, now.db) : undefined;
    if (result) setOutcome({ label, text: result.ok ? result.text : result.error });
    refresh();
  };

  const jobs = JSON.parse(found) as UnsettledJob[];
  if (jobs.length === 0 && outcome === null) return null;
  return {
    id: 'unsettled-prints',
    ...(jobs.length > 0
      ? {
          label: labelOf(jobs),
          severity: 'danger',
          icon: 'printer-x',
        }
      : { label: outcome!.label, severity: 'warning', icon: 'printer' }),
    count: Math.max(1, jobs.length),
    detail: (
      <UnsettledJobList
        jobs={jobs}
        documentReason={isBusy ? ACTION_IN_PROGRESS_TEXT : documentReason(printing())}
        outcome={outcome && `${outcome.label}: ${outcome.text}`}
        onAnswer={(name, jobId) => void run(() => settle(name, jobId))}
      />
    ),
  };
}

function useOutcome() {
  const [outcome, setOutcome] = useState<{ label: string; text: string } | null>(null);
  useEffect(() => {
    if (outcome === null) return;
    const timer = setTimeout(() => setOutcome(null), OUTCOME_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [outcome]);
  return [outcome, setOutcome] as const;
}

function labelOf(jobs: readonly UnsettledJob[]): string {
  const questions = jobs.filter(({ waitsFor }) => waitsFor === null).length;
  const [waitsFor, ...others] = new Set(jobs.map((job) => job.waitsFor));
  if (questions === 0) return others.length === 0 ? waitsFor! : 'Più stampanti non stampano';
  return questions === 1 ? 'Una stampa da controllare' : `${questions} stampe da controllare`;
}

const documentReason = (printing: Printing | null): string | null =>
  printing && hubControlReason(printing.db, readSelectedLocationId(printing.db) ?? '');
