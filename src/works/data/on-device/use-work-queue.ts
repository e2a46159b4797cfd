import { useMemo } from 'react';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import { useTill, type TillAtHand } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';
import { discardWorkQueueIssue, retryWorkQueueIssue } from '../stuck/settle-issue';
import { workQueueIssues, type WorkQueueIssue } from '../stuck/work-queue-issues';

/** The gestures that don't leave by themselves, and what a person can do about them. */
interface WorkQueue {
  issues: WorkQueueIssue[];
  retry(issue: WorkQueueIssue): void;
  discard(issue: WorkQueueIssue): void;
}

export function useWorkQueue(): WorkQueue {
  const till = useTill();
  const issues = useStored(workQueueIssues, [useTillAccounts().active?.userId]);
  return useMemo(() => workQueueOf(till, issues), [till, issues]);
}

export const workQueueOf = ({ db, engine }: Omit<TillAtHand, 'locationId'>, issues: WorkQueueIssue[]): WorkQueue => ({
  issues,
  retry(issue) {
    if (retryWorkQueueIssue(db, issue)) engine.kick();
  },
  discard(issue) {
    if (discardWorkQueueIssue(db, issue)) engine.kick();
  },
});
