import { useCallback, useEffect, useState } from 'react';
import type { LocalDb } from '../../store/local-db';
import { hasPermission } from '../../store/permissions/active-permissions';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import type { AlertEntry } from '../../ui/alerts/alert-entry';
import type { PrintStack } from '../stack/print-stack';
import { UnsettledJobList, type UnsettledJobAnswer } from './unsettled-job-list';
import { readUnsettledJobs, type UnsettledJob } from './unsettled-jobs';

const READ_EVERY_MS = 1000;

/** The printing of this device, while it runs. */
interface Printing {
  db: LocalDb;
  stack: Pick<PrintStack, 'ledger' | 'fiscalTrouble'>;
}

const readJobs = ({ db, stack }: Printing) => readUnsettledJobs(db, stack.fiscalTrouble());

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
      const state = now && `${now.db.changes()} ${now.stack.fiscalTrouble()}`;
      if (state !== seen) refresh();
      seen = state;
    }, READ_EVERY_MS);
    return () => clearInterval(timer);
  }, [printing, refresh]);

  const jobs = JSON.parse(found) as UnsettledJob[];
  if (jobs.length === 0) return null;
  const settle = (answer: UnsettledJobAnswer, jobId: string) => {
    const now = printing();
    // It may have been settled since it was drawn.
    const isAsked = now !== null && readJobs(now).some(({ id, state }) => id === jobId && state !== 'waiting');
    if (isAsked) now.stack.ledger[answer](jobId);
    refresh();
  };
  return {
    id: 'unsettled-prints',
    label: labelOf(jobs.filter(({ state }) => state !== 'waiting').length),
    count: jobs.length,
    severity: 'danger',
    icon: 'printer-x',
    detail: <UnsettledJobList jobs={jobs} documentReason={documentReason(printing())} onAnswer={settle} />,
  };
}

function labelOf(questions: number): string {
  if (questions === 0) return 'Una stampante non stampa';
  return questions === 1 ? 'Una stampa da controllare' : `${questions} stampe da controllare`;
}

function documentReason(printing: Printing | null): string | null {
  const locationId = printing && readSelectedLocationId(printing.db);
  return locationId && hasPermission(printing.db, locationId, 'hub.control')
    ? null
    : 'Serve un utente che può comandare l’hub (cassiere o responsabile)';
}
