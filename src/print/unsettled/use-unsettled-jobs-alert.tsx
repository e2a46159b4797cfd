import { useEffect, useState } from 'react';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { useStored } from '../../ui/use-stored';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import type { AlertEntry } from '../../ui/alerts/alert-entry';
import { ACTION_IN_PROGRESS_TEXT, hubControlReason, NOT_STORED_TEXT } from '../texts/off-reasons';
import { jobAnswer, type JobAnswerName, type SettlingStack } from './job-answers';
import { printersSay, printingTill, type Printing } from './printing-till';
import { unsettledLabel } from './unsettled-label';
import { UnsettledJobList } from './unsettled-job-list';
import { readUnsettledJobs, waitsForPrinter, type UnsettledJob } from './unsettled-jobs';

const LOOK_EVERY_MS = 1000;
/** An answer shows at once, and a busy evening reads its sheets a few times a second at most. */
const READ_EVERY_MS = 200;
/** How long the alert says what came of an answer. */
const OUTCOME_SHOWN_MS = 10_000;

interface Settling extends Printing {
  stack: Printing['stack'] & SettlingStack;
}

const readJobs = (printing: Printing): UnsettledJob[] => readUnsettledJobs(printing.db, printingTill(printing));

/** Tells of every dish and every receipt that didn't simply come out, and has them printed again. */
export function useUnsettledJobsAlert(printing: () => Settling | null): AlertEntry | null {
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
          label: unsettledLabel(jobs),
          severity: 'danger',
          icon: 'printer-x',
          standsStill: jobs.some(waitsForPrinter),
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

/** Null where nothing prints. */
function usePrintersTrouble(printing: () => Printing | null): string | null {
  const [trouble, setTrouble] = useState<string | null>(null);
  useEffect(() => {
    const timer = setInterval(() => {
      const now = printing();
      setTrouble(now && printersSay(now));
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

const documentReason = (printing: Printing | null): string | null =>
  printing && hubControlReason(printing.db, readSelectedLocationId(printing.db) ?? '');
