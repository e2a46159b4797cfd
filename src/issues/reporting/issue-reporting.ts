import type { GraphqlExecutor } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { isUploadableKind } from '../../print/ledger/ledger-entry';
import { closeEnded } from '../../print/receipts/reconcile-receipts';
import { createReceiptServer } from '../../print/receipts/receipt-server';
import { leftByTill } from '../../print/unsettled/print-troubles';
import type { LocalDb } from '../../store/local-db';
import { isHandheldDevice, readSelectedLocationId } from '../../store/settings/session-choice';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { handleOfficeRequests } from './handle-office-requests';
import { pullOpenIssueCount, reportIssues, reportSettledIssues } from './report-issues';
import { reportStuckLanes } from './stuck-lanes';

export const ISSUE_REPORT_INTERVAL_MS = 300_000;

/** One round with the office. */
export async function talkWithOffice(
  executor: GraphqlExecutor,
  db: LocalDb,
  engine: Pick<SyncEngine, 'clearLastError' | 'kick'>,
): Promise<void> {
  await reportIssues(executor, db);
  // Before the cloud hears that an issue is over: then it may want no more answers about it.
  await handleOfficeRequests(executor, db, () => {
    engine.clearLastError();
    engine.kick();
  });
  await reportSettledIssues(executor, db);
  await reportStuckLanes(executor, db);
  await pullOpenIssueCount(executor, db);
  await closeLeftReceipts(executor, db);
}

/** What a handheld was to print while it was a till may have come out elsewhere. Where a device prints, its printing asks. */
async function closeLeftReceipts(executor: GraphqlExecutor, db: LocalDb): Promise<void> {
  const locationId = readSelectedLocationId(db);
  if (locationId === null || !isHandheldDevice(db)) return;
  const left = leftByTill(db).filter(({ kind }) => isUploadableKind(kind));
  if (left.length > 0) await closeEnded({ db, locationId }, createReceiptServer(executor), left);
}

interface IssueReporting {
  report(): Promise<unknown>;
  /** Answers how to stop listening. */
  onForeground(listener: () => void): () => void;
  intervalMs?: number;
}

/** Reports now and then until the answer is called, and never twice at once. */
export function startIssueReporting({
  report,
  onForeground,
  intervalMs = ISSUE_REPORT_INTERVAL_MS,
}: IssueReporting): () => void {
  let isStopped = false;
  let isReporting = false;

  async function round(): Promise<void> {
    if (isStopped || isReporting) return;
    isReporting = true;
    try {
      await report();
    } catch (error) {
      log.warn('anomalie: giro di invio non riuscito', error);
    }
    isReporting = false;
  }

  const timer = setInterval(() => void round(), intervalMs);
  const stopListening = onForeground(() => void round());
  void round();
  return () => {
    isStopped = true;
    clearInterval(timer);
    stopListening();
  };
}
