import { serverAnswered, type GraphqlExecutor } from '../../api/graphql-executor';
import {
  AnswerDeviceIssueRequestDocument,
  PosDeviceIssueRequestsDocument,
  type DeviceIssueRequestAnswer,
} from '../../api/operations/tills/device-issues';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import {
  applyOfficeRequest,
  knowsOfficeRequest,
  retriesStuckAgain,
  unansweredOfficeRequests,
  type AppliedOfficeRequest,
  type OfficeAction,
} from './apply-office-request';
import { currentTill, tillOfIssue, tillsReportedAs, type Till } from './reported-as';

const isAction = (action: string): action is OfficeAction => action === 'discard' || action === 'retry';

/** Does what the office asks for, and tells it how that went, earlier requests included. */
export async function handleOfficeRequests(
  executor: GraphqlExecutor,
  db: LocalDb,
  onChanged: () => void,
): Promise<void> {
  const current = currentTill(db);
  if (current === null) return;
  for (const till of tillsReportedAs(db, current)) {
    try {
      if (await applyRequests(executor, db, till)) onChanged();
    } catch (error) {
      log.warn('anomalie: lettura delle richieste dell’ufficio non riuscita', messageOf(error));
    }
  }

  const answer = (request: AppliedOfficeRequest, outcome: DeviceIssueRequestAnswer['outcome']) => {
    const { issueId, requestId, discardedAlong, keptInLane, tillDiscardedAt } = request;
    const input = {
      id: issueId,
      ...tillOfIssue(db, issueId, current),
      requestId,
      outcome,
      discardedAlong,
      keptInLane,
      tillDiscardedAt,
    };
    return executor.execute(AnswerDeviceIssueRequestDocument, { input });
  };
  for (const { requests, outcome, column, failure } of ANSWERS) {
    for (const request of requests(db)) {
      try {
        await answer(request, outcome ?? request.outcome);
      } catch (error) {
        log.warn(failure, messageOf(error));
        // One that the cloud won't have must not hold up the others.
        if (serverAnswered(error)) continue;
        return;
      }
      db.run(`UPDATE office_request SET ${column} = ? WHERE request_id = ? AND ${column} IS NULL`, [
        houseInstant(),
        request.requestId,
      ]);
    }
  }
}

const ANSWERS = [
  {
    requests: unansweredOfficeRequests,
    outcome: null,
    column: 'answered_at',
    failure: 'anomalie: risposta all’ufficio non partita',
  },
  {
    requests: retriesStuckAgain,
    outcome: 'retry_failed',
    column: 'retry_failed_answered_at',
    failure: 'anomalie: ritentativo fermo di nuovo, non detto all’ufficio',
  },
] as const;

/** Answers whether the outbox has changed. */
async function applyRequests(executor: GraphqlExecutor, db: LocalDb, till: Till): Promise<boolean> {
  const { deviceIssueRequests } = await executor.execute(PosDeviceIssueRequestsDocument, till);
  let hasChanged = false;
  for (const { id: issueId, request } of deviceIssueRequests) {
    if (request === null || !isAction(request.action)) continue;
    const asked = { issueId, requestId: request.id, action: request.action };
    if (!knowsOfficeRequest(db, asked)) continue;
    const { applied, fresh } = applyOfficeRequest(db, asked, houseInstant());
    if (!fresh) continue;
    log.info(`anomalie: richiesta dell’ufficio ${applied.action} → ${applied.outcome}`);
    hasChanged ||= applied.outcome === 'discarded' || applied.outcome === 'retried';
  }
  return hasChanged;
}
