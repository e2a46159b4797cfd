import { serverAnswered } from '../../../api/graphql-executor';
import type { GraphqlCallOptions } from '../../../api/graphql-executor';
import { PosFieldWorkStatusDocument } from '../../../api/operations/works/field-works';
import type { CommandKind } from '../../../domain/commands/command-kinds';
import type { JsonObject } from '../../../domain/json';
import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { workIdOfLane } from '../../../sync/outbox/lanes';
import { flag, markRetry, markUnanswered, park } from '../../../sync/outbox/queue/command-moves';
import type { Sending } from '../../../sync/send/command-sender';
import type { SendOutcome } from '../../../sync/send/send-outcome';
import { foldIntoRefusedAdd, MAY_STILL_ARRIVE, segmentIdOf } from '../gestures/segment-commands';
import { noteFieldWorkChanged } from '../store/field-work-changes';
import { closeIncompleteReason } from './close-incomplete';
import { WORK_CLOSE_INCOMPLETE_RULE, WORK_OVERDUE_BLOCKED_RULE, workRefusalOutcome } from './refusal-outcome';
import type { WorkRefusalOutcome } from './refusal-outcome';
import { withoutCommandId } from './without-command-id';
import { workRuleOf } from './work-rule-of';

/** One command of field work on its way. */
export interface WorkSending extends Sending {
  options: GraphqlCallOptions;
  /** What the mutation was sent. */
  variables: JsonObject;
  /** Settles a command that the cloud has taken, or needs no more. */
  settle(): SendOutcome;
}

/** A command whose send failed. */
interface Refused extends WorkSending {
  error: unknown;
  rule: string;
}

export function judgeRefusal(sending: WorkSending, error: unknown): Promise<SendOutcome> | SendOutcome {
  const { db, command } = sending;
  if (!serverAnswered(error)) return unanswered(sending, error);
  if (error.code === 'THROTTLED') {
    markUnanswered(db, command.id, error.message);
    return 'retried';
  }
  const rule = workRuleOf(error);
  if (rule === null) return retried(sending, error);
  return SETTLE[workRefusalOutcome(command.kind as CommandKind, rule)]({ ...sending, error, rule });
}

const SETTLE: Record<WorkRefusalOutcome, (refused: Refused) => Promise<SendOutcome> | SendOutcome> = {
  park: parked,
  done: ({ settle }) => settle(),
  reread: rereadStatus,
  flag: flagged,
  retry: (refused) => retried(refused, refused.error),
};

function unanswered({ db, command }: WorkSending, error: unknown): SendOutcome {
  markUnanswered(db, command.id, messageOf(error));
  return 'unanswered';
}

function retried({ db, command }: WorkSending, error: unknown): SendOutcome {
  markRetry(db, command.id, messageOf(error));
  return 'retried';
}

function parked({ db, command, error }: Refused): SendOutcome {
  const { id, kind, orderId } = command;
  log.warn('sync: intervento bloccato dagli scaduti, comando messo da parte', { kind, id });
  park(db, id, `${WORK_OVERDUE_BLOCKED_RULE}: ${messageOf(error)}`, WORK_OVERDUE_BLOCKED_RULE);
  noteFieldWorkChanged(workIdOfLane(orderId));
  return 'parked';
}

/** Left to the technician, unless they have already corrected the hours that were refused. */
function flagged({ db, command, variables, error, rule }: Refused): SendOutcome {
  const { id, kind, orderId } = command;
  log.error('sync: gesto di un intervento rifiutato, segnalato', { kind, id, rule });
  const workId = workIdOfLane(orderId);
  const segmentId = kind === 'addWorkSegment' ? segmentIdOf(kind, variables) : null;
  const reason = reasonOf(rule, error);
  const isRepeated = segmentId !== null && command.lastError !== null;
  const isCorrected = db.transaction(() => {
    flag(db, id, isRepeated ? `${reason} ${MAY_STILL_ARRIVE}` : reason, rule);
    return workId !== null && segmentId !== null && foldIntoRefusedAdd(db, workId, segmentId);
  });
  if (isCorrected) log.warn('sync: periodo di ore rifiutato, rimandato con la correzione in coda', { id });
  noteFieldWorkChanged(workId);
  return isCorrected ? 'retried' : 'flagged';
}

const reasonOf = (rule: string, error: unknown): string =>
  rule === WORK_CLOSE_INCOMPLETE_RULE && serverAnswered(error)
    ? closeIncompleteReason(error.extensions?.details)
    : `${rule}: ${messageOf(error)}`;

/** A step that isn't allowed from where the work is now may be one that it has already taken. */
async function rereadStatus(refused: Refused): Promise<SendOutcome> {
  const { sender, db, command, options, variables, settle, error, rule } = refused;
  const { id, kind, orderId } = command;
  const { id: workId, status: wanted } = variables.input as { id: string; status: string };
  let status: string | undefined;
  try {
    const asked = { locationId: variables.locationId as string, id: workId };
    status = (await sender.execute(PosFieldWorkStatusDocument, asked, withoutCommandId(options))).work?.status;
  } catch (failure) {
    return serverAnswered(failure) ? retried(refused, failure) : unanswered(refused, failure);
  }
  if (status === wanted) return settle();
  log.error('sync: cambio di stato rifiutato, segnalato', { kind, id, rule });
  flag(db, id, `${rule}: ${messageOf(error)}`, rule);
  noteFieldWorkChanged(workIdOfLane(orderId));
  return 'flagged';
}
