import { useMemo } from 'react';
import { discardWorkQueueIssue, retryWorkQueueIssue } from '../stuck/settle-issue';
import { workQueueIssues } from '../stuck/work-queue-issues';
import type { WorkQueueIssue } from '../stuck/work-queue-issues';
import { useFieldWorkSource } from './field-work-provider';
import type { FieldWorkSource } from './field-work-provider';
import { useDeviceRead } from './use-device-read';

/** The gestures that don't leave by themselves, and what a person can do about them. */
export interface WorkQueue {
  issues: WorkQueueIssue[];
  retry(issue: WorkQueueIssue): void;
  discard(issue: WorkQueueIssue): void;
}

export function useWorkQueue(): WorkQueue {
  const source = useFieldWorkSource();
  const issues = useDeviceRead(workQueueIssues, []);
  return useMemo(() => workQueueOf(source, issues), [source, issues]);
}

export const workQueueOf = ({ db, engine }: FieldWorkSource, issues: WorkQueueIssue[]): WorkQueue => ({
  issues,
  retry(issue) {
    if (retryWorkQueueIssue(db, issue)) engine.kick();
  },
  discard(issue) {
    if (discardWorkQueueIssue(db, issue)) engine.kick();
  },
});
