import { serverAnswered, type GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosOpenDeviceIssuesDocument,
  ReportDeviceIssuesDocument,
  ReportSettledDeviceIssuesDocument,
} from '../../api/operations/tills/device-issues';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import { readSelectedLocationId, readSelectedTerminalId } from '../../store/settings/session-choice';
import { writeSetting } from '../../store/settings/settings';
import { collectIssues, markReported, type DeviceIssue } from '../collect-issues';
import { countAtServer, serverOpenIssuesKey } from '../open-issues';
import { forgetSettledIssues, nextSettlingBatch, startSettlingIssues } from '../settling-issues';
import { hearMoneyElsewhere } from '../troubles/money-elsewhere';
import { tillNamed } from './reported-as';

export const MAX_ISSUES_PER_REPORT = 200;

export interface IssueReportSummary {
  pending: number;
  reported: number;
  batches: number;
  interrupted: boolean;
}

/** Tells the cloud what it hasn't heard of yet. A batch whose answer got lost goes again, and is the same one there. */
export async function reportIssues(executor: GraphqlExecutor, db: LocalDb): Promise<IssueReportSummary> {
  const summary: IssueReportSummary = { pending: 0, reported: 0, batches: 0, interrupted: false };
  const locationId = readSelectedLocationId(db);
  if (locationId === null) {
    log.info('anomalie: nessuna sede scelta, niente da raccontare');
    return summary;
  }
  const terminalId = readSelectedTerminalId(db);
  const countKey = serverOpenIssuesKey(db);
  // The device may have worked for another business before, whose orders are none of this one's.
  const isOfThisPlace = (owner: string | null) => owner === null || owner === locationId;
  const pending = collectIssues(db).filter((issue) => issue.reportedAt === null && isOfThisPlace(issue.locationId));
  if (pending.length === 0) return summary;

  summary.pending = pending.length;
  const batches = inBatches(pending);
  for (let batch = batches.shift(); batch; batch = batches.shift()) {
    const issues = batch.map(({ id, kind, code, params, occurredAt }) => ({ id, kind, code, params, occurredAt }));
    try {
      await executor.execute(ReportDeviceIssuesDocument, { input: { locationId, terminalId, issues } });
    } catch (error) {
      if (!isAboutIssues(error)) {
        log.warn('anomalie: invio interrotto', messageOf(error));
        return { ...summary, interrupted: true };
      }
      // One that the cloud won't have must not hold up the others.
      if (batch.length > 1) batches.unshift(...batch.map((issue) => [issue]));
      else log.warn('anomalie: il server non vuole', batch[0]!.code, messageOf(error));
      continue;
    }
    db.transaction(() => {
      const ids = batch.map(({ id }) => id);
      // Another round may have told of them at the same time.
      countAtServer(db, countKey, markReported(db, ids, houseInstant(), terminalId));
    });
    summary.reported += batch.length;
    summary.batches += 1;
  }
  log.info(`anomalie: raccontate ${summary.reported} in ${summary.batches} invii`);
  return summary;
}

const inBatches = (issues: readonly DeviceIssue[]): (readonly DeviceIssue[])[] =>
  Array.from({ length: Math.ceil(issues.length / MAX_ISSUES_PER_REPORT) }, (_, index) =>
    issues.slice(index * MAX_ISSUES_PER_REPORT, (index + 1) * MAX_ISSUES_PER_REPORT),
  );

/** Whoever is at work may not report, or not now. */
const SENT_AWAY: ReadonlySet<string | undefined> = new Set(['PERMISSION_DENIED', 'THROTTLED', 'UNAUTHENTICATED']);

/** Any other status comes from somebody in between, who has judged no issue. */
const isAboutIssues = (error: unknown): boolean =>
  serverAnswered(error) && [undefined, 200, 400].includes(error.httpStatus) && !SENT_AWAY.has(error.code);

/** Closes in the office what is over here. */
export async function reportSettledIssues(executor: GraphqlExecutor, db: LocalDb): Promise<void> {
  const chosenLocationId = readSelectedLocationId(db);
  if (chosenLocationId === null) return;
  startSettlingIssues(db);
  const refused: string[] = [];
  for (;;) {
    const batch = nextSettlingBatch(db, readSelectedTerminalId(db), MAX_ISSUES_PER_REPORT, refused);
    if (batch === null) return;
    const { terminalId, ids } = batch;
    const till = tillNamed(db, terminalId, { locationId: chosenLocationId });
    try {
      await executor.execute(ReportSettledDeviceIssuesDocument, { input: { ...till, ids } });
    } catch (error) {
      log.warn('anomalie: chiusure non dette al server', messageOf(error));
      if (!serverAnswered(error)) return;
      // Whoever is at work now may have no access there. The other tills' can go.
      refused.push(terminalId);
      continue;
    }
    db.transaction(() => {
      const forgotten = forgetSettledIssues(db, ids);
      if (terminalId === readSelectedTerminalId(db)) countAtServer(db, serverOpenIssuesKey(db), -forgotten);
    });
    log.info(`anomalie: chiuse ${ids.length} sistemate sulla cassa`);
  }
}

/** Reads what the badge counts beside the till's own, and in the same call what the other devices have told. */
export async function pullOpenIssueCount(executor: GraphqlExecutor, db: LocalDb): Promise<void> {
  const locationId = readSelectedLocationId(db);
  const key = serverOpenIssuesKey(db);
  if (locationId === null || key === null) return;
  try {
    const terminalId = readSelectedTerminalId(db);
    const { deviceIssues, ofLocation } = await executor.execute(PosOpenDeviceIssuesDocument, {
      locationId,
      terminalId,
    });
    writeSetting(db, key, String(deviceIssues.length));
    hearMoneyElsewhere(db, ofLocation);
  } catch (error) {
    log.warn('anomalie: lettura delle aperte non riuscita', messageOf(error));
  }
}
