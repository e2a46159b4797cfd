import type { GraphqlRequestError } from '../../../api/graphql-executor';
import { log } from '../../../platform/log';
import { flag, markDone, markRetry, markUnanswered } from '../../outbox/queue/command-moves';
import type { Sending } from '../command-sender';
import type { SendOutcome } from '../send-outcome';

/** A command that the cloud has judged and not accepted. */
export interface Refusal extends Sending {
  error: GraphqlRequestError;
}

/** Settles the command if it can tell what the refusal means; null leaves it to whoever reads next. */
export type RefusalReading = (refusal: Refusal) => SendOutcome | null;

export const flagTextOf = (rule: string, { error }: Refusal): string => `${rule}: ${error.message}`;

/** Leaves the command to a person. `also` is written with it or not at all. */
export function flagged(refusal: Refusal, rule: string, text: string, also?: () => void): SendOutcome {
  const { db, command } = refusal;
  const { kind, id } = command;
  log.error(text, { kind, id, rule });
  db.transaction(() => {
    flag(db, id, flagTextOf(rule, refusal), rule);
    also?.();
  });
  return 'flagged';
}

/** The cloud needs nothing more: the command has done what it could. */
export function closed({ db, command }: Refusal, also?: () => void): SendOutcome {
  db.transaction(() => {
    markDone(db, command.id);
    also?.();
  });
  return 'sent';
}

/** The attempt counts: whoever is refused too often is left to a person. */
export function retried({ db, command, error }: Sending & { error: Error }, text: string): SendOutcome {
  const { kind, id, attempts } = command;
  log.warn(text, { kind, id, attempts: attempts + 1, message: error.message });
  markRetry(db, id, error.message);
  return 'retried';
}

/** Nothing is wrong with the command, so the attempt doesn't count. */
export function sentTooSoon({ db, command: { kind, id }, error }: Refusal, text: string): SendOutcome {
  log.warn(text, { kind, id });
  markUnanswered(db, id, error.message);
  return 'retried';
}
