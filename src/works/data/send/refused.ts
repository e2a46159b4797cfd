import type { GraphqlCallOptions } from '../../../api/graphql-executor';
import type { JsonObject } from '../../../domain/json';
import type { Sending } from '../../../sync/send/command-sender';
import type { SendOutcome } from '../../../sync/send/send-outcome';

/** One command of field work on its way. */
export interface WorkSending extends Sending {
  options: GraphqlCallOptions;
  /** What the mutation was sent. */
  variables: JsonObject;
  /** Settles a command that the cloud has taken, or needs no more. */
  settle(): SendOutcome;
}

/** A command whose send failed. */
export interface Refused extends WorkSending {
  error: unknown;
  rule: string;
}

/**
 * What was found out about a refused command: that nothing is left to do, what it is to say instead, or what is left of it
 * for a person to decide.
 */
export type Mending = 'came about' | { sendAs: object } | { ask: object; rule?: string; reason?: string } | null;
