import type { JsonObject } from '../../../domain/json';
import type { Sending } from '../command-sender';
import type { SendOutcome } from '../send-outcome';

/** A command that the cloud has done. */
export interface Accepted extends Sending {
  answer: JsonObject;
  /** When the cloud was asked. */
  askedAt: string;
}

/** Writes in one transaction all that the answer settles. When it fails, nothing of it stands and the command is sent again. */
export type AnswerReading = (accepted: Accepted) => SendOutcome | Promise<SendOutcome>;

type What = 'an order' | 'a payment' | 'a customer' | 'a receipt';

export const unreadable = ({ command }: Accepted, what: What): Error =>
  new Error(`the "${command.kind}" answer is not ${what} this version can read`);

/** The id under which the cloud keeps what the command made. */
export function answeredId(accepted: Accepted, what: What): string {
  const { id } = accepted.answer;
  if (typeof id !== 'string' || id === '') throw unreadable(accepted, what);
  return id;
}
