import { serverAnswered } from '../../../api/graphql-executor';
import { fateOf, type Fate } from '../../../domain/commands/refusal-table';
import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { workIdOfLane } from '../../../sync/outbox/lanes';
import { flag, markRetry, markUnanswered, park, reviseUnsent } from '../../../sync/outbox/queue/command-moves';
import { FIELD_WORK_RULES } from '../../../sync/refusals/work-rules';
import type { SendOutcome } from '../../../sync/send/send-outcome';
import {
  foldIntoNextCorrection,
  foldIntoRefusedAdd,
  segmentIdOf,
  withdrawRefusedAdd,
} from '../gestures/segment-commands';
import { dropIfSuperseded } from '../gestures/superseded';
import { requestFieldWorksPull } from '../pull/field-works-loop';
import { closeIncompleteReason } from './close-incomplete';
import { inAnotherForm } from './mending/in-another-form';
import { whatIsLeft } from './mending/what-is-left';
import type { Mending, Refused, WorkSending } from './refused';
import { WORK_CLOSE_INCOMPLETE_RULE, WORK_OVERDUE_BLOCKED_RULE, workRuleOf } from './work-rule-of';

export function judgeRefusal(sending: WorkSending, error: unknown): Promise<SendOutcome> | SendOutcome {
  const { db, command } = sending;
  if (!serverAnswered(error)) return unanswered(sending, error);
  if (error.code === 'THROTTLED') {
    markUnanswered(db, command.id, error.message);
    return 'retried';
  }
  const rule = workRuleOf(error);
  // A rule that came after this version is tried again until the attempts run out.
  const fate = rule === null ? null : fateOf(FIELD_WORK_RULES, rule, command.kind);
  return rule === null || fate === null ? retried(sending, error) : SETTLE[fate]({ ...sending, error, rule });
}

const SETTLE: Record<Fate, (refused: Refused) => Promise<SendOutcome> | SendOutcome> = {
  cameAbout: ({ settle }) => settle(),
  sendInAnotherForm: (refused) => mended(refused, inAnotherForm),
  sendWhatIsLeft: (refused) => mended(refused, whatIsLeft),
  waitForRight: (refused) => (refused.rule === WORK_OVERDUE_BLOCKED_RULE ? parked(refused) : flagged(refused)),
  giveUp: (refused) => flagged(refused),
  ask: (refused) => flagged(refused),
};

async function mended(refused: Refused, mend: (refused: Refused) => Promise<Mending>): Promise<SendOutcome> {
  let mending: Mending;
  try {
    mending = await mend(refused);
  } catch (failure) {
    return serverAnswered(failure) ? retried(refused, failure) : unanswered(refused, failure);
  }
  return settleMending(refused, mending);
}

/** For a command that the cloud has refused, or that found the work changed on its way. */
export function settleMending(sending: WorkSending & Partial<Refused>, mending: Mending): SendOutcome {
  if (mending === 'came about') return sending.settle();
  const rule = (mending && 'ask' in mending && mending.rule) || sending.rule || '';
  const refused: Refused = { ...sending, error: sending.error, rule };
  if (mending === null) return flagged(refused);
  if ('ask' in mending) return flagged(refused, mending.ask, mending.reason ?? (sending.rule ? undefined : rule));
  log.warn('sync: gesto di un intervento rifiutato, riparte in un’altra forma', { id: sending.command.id, rule });
  sayInstead(refused, mending.sendAs, reasonOf(refused));
  return 'retried';
}

function unanswered({ db, command }: WorkSending, error: unknown): SendOutcome {
  markUnanswered(db, command.id, messageOf(error));
  return 'unanswered';
}

function retried({ db, command }: WorkSending, error: unknown): SendOutcome {
  markRetry(db, command.id, messageOf(error));
  return 'retried';
}

function parked({ db, command, error }: Refused): SendOutcome {
  const { id, kind } = command;
  log.warn('sync: intervento bloccato dagli scaduti, comando messo da parte', { kind, id });
  park(db, id, `${WORK_OVERDUE_BLOCKED_RULE}: ${messageOf(error)}`, WORK_OVERDUE_BLOCKED_RULE);
  return 'parked';
}

/** Says something else from now on. */
function sayInstead({ db, command, rule }: Refused, variables: object, reason: string): void {
  db.transaction(() => {
    flag(db, command.id, reason, rule);
    reviseUnsent(db, command.id, variables);
  });
}

/** Left to the technician, unless they have already corrected the hours that were refused, or taken them back. */
function flagged(refused: Refused, ask?: object, reason = reasonOf(refused)): SendOutcome {
  const { db, command, variables, rule } = refused;
  const { id, kind, orderId } = command;
  log.error('sync: gesto di un intervento rifiutato, segnalato', { kind, id, rule });
  const workId = workIdOfLane(orderId);
  const segmentId = kind === 'addWorkSegment' ? segmentIdOf(kind, variables) : null;
  const isSettled = db.transaction(() => {
    if (ask) sayInstead(refused, ask, reason);
    flag(db, id, reason, rule);
    dropIfSuperseded(db, command);
    if (kind === 'updateWorkSegment') foldIntoNextCorrection(db, command);
    if (workId === null || segmentId === null) return false;
    return withdrawRefusedAdd(db, workId, segmentId) || foldIntoRefusedAdd(db, workId, segmentId);
  });
  // The page shows a step that wasn't taken, and what is missing to close the work may be new to this phone.
  if (kind === 'changeWorkStatus') requestFieldWorksPull();
  if (isSettled) log.warn('sync: periodo di ore rifiutato, sistemato con la correzione in coda', { id });
  return isSettled ? 'retried' : 'flagged';
}

const reasonOf = ({ rule, error }: Refused): string =>
  rule === WORK_CLOSE_INCOMPLETE_RULE && serverAnswered(error)
    ? closeIncompleteReason(error.extensions?.details)
    : `${rule}: ${messageOf(error)}`;
