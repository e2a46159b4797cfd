import { useEffect, useState } from 'react';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { useStored } from '../../ui/use-stored';
import { isFiscalHubDevice } from '../../store/catalogue/readers/tills';
import type { LocalDb } from '../../store/local-db';
import { readSelectedLocationId, readSelectedTerminalId } from '../../store/settings/session-choice';
import type { AlertEntry } from '../../ui/alerts/alert-entry';
import type { PrintStack } from '../stack/print-stack';
import { ACTION_IN_PROGRESS_TEXT, hubControlReason, NOT_STORED_TEXT } from '../texts/off-reasons';
import { jobAnswer, type JobAnswerName, type SettlingStack } from './job-answers';
import { UnsettledJobList } from './unsettled-job-list';
import { readUnsettledJobs, type UnsettledJob } from './unsettled-jobs';

const LOOK_EVERY_MS = 1000;
/** An answer shows at once, and a busy evening reads its sheets a few times a second at most. */
const READ_EVERY_MS = 200;
/** How long the alert says what came of an answer. */
const OUTCOME_SHOWN_MS = 10_000;

/** The printing of this device, while it runs. */
interface Printing {
  db: LocalDb;
  stack: SettlingStack & Pick<PrintStack, 'fiscalTrouble' | 'queue'>;
}

function readJobs({ db, stack }: Printing): UnsettledJob[] {
  const locationId = readSelectedLocationId(db) ?? '';
  const isFiscalHub = isFiscalHubDevice(db, locationId, readSelectedTerminalId(db) ?? '');
  return readUnsettledJobs(db, {
    locationId,
    fiscalTrouble: stack.fiscalTrouble(),
    isFiscalHub,
    heldUp: stack.queue.heldUp(),
  });
}

/** Tells of every dish and every receipt that didn't simply come out, and has them printed again. */
export function useUnsettledJobsAlert(printing: () => Printing | null): AlertEntry | null {
  const trouble = usePrintersTrouble(printing);
  const jobs = useStored(
    () => {
      const now = printing();
      return now ? readJobs(now) : [];
    },
    [printing, trouble],
    { everyMs: READ_EVERY_MS },
  );

  const [outcome, setOutcome] = useOutcome();
  const [isBusy, run] = useOneAtATime();
  const settle = async (name: JobAnswerName, jobId: string) => {
    const now = printing();
    const { label, run: answer } = jobAnswer(name);
    setOutcome(null);
    try {
      // It may have been settled since it was drawn.
      const isAsked = now !== null && readJobs(now).some(({ id, answers }) => id === jobId && answers.includes(name));
      const result = isAsked ? await answer(now.stack, jobId, now.db) : undefined;
      if (result) setOutcome({ label, text: result.ok ? result.text : result.error });
    } catch (error) {
      log.error('stampa: risposta non registrata', jobId, messageOf(error));
      setOutcome({ label, text: NOT_STORED_TEXT });
    }
  };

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

/** What the printers answer stands in no table. Null where nothing prints. */
function usePrintersTrouble(printing: () => Printing | null): string | null {
  const [trouble, setTrouble] = useState<string | null>(null);
  useEffect(() => {
    const timer = setInterval(() => {
      const stack = printing()?.stack;
      setTrouble(stack ? JSON.stringify([stack.fiscalTrouble(), ...stack.queue.heldUp()]) : null);
    }, LOOK_EVERY_MS);
    return () => clearInterval(timer);
  }, [printing]);
  return trouble;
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
