import { parseJsonRecord, type JsonObject } from '../../../domain/json';
import { openAtRest } from '../../../platform/at-rest/at-rest';
import type { CommandState } from './command-state';

/**
 * Stands where a signer's token was: the command carried a signature that is gone and can't leave without a new one.
 * Null says that it never carried any.
 */
export const ERASED_SIGNER_TOKEN = '';

/** A command as the outbox holds it. */
export interface QueuedCommand {
  seq: number;
  id: string;
  /** Text, since a newer version of the till may have left kinds that this one doesn't know. */
  kind: string;
  /** The lane. */
  orderId: string | null;
  /** The mutation's `input` as JSON. */
  variables: string;
  occurredAt: string;
  state: CommandState;
  attempts: number;
  lastError: string | null;
  updatedAt: string;
  actorUserId: string | null;
  forwardingTerminalId: string | null;
  signerUserId: string | null;
  signerToken: string | null;
  /** Who was at work here when it was done, or has sent it again in their own name. */
  madeByUserId: string | null;
  interruptedSends: number;
}

/** What the command says. */
export const inputOf = <Input extends object = JsonObject>({
  variables,
}: Pick<QueuedCommand, 'variables'>): Partial<Input> => parseJsonRecord<Input>(variables);

/** To be read with `withOpenToken`; the table stands as `command` in the query. */
export const QUEUED_COMMAND_COLUMNS = `command.seq, command.id, command.kind, command.order_id AS orderId,
  command.variables, command.occurred_at AS occurredAt, command.state, command.attempts,
  command.last_error AS lastError, command.updated_at AS updatedAt, command.actor_user_id AS actorUserId,
  command.forwarding_terminal_id AS forwardingTerminalId, command.signer_user_id AS signerUserId,
  command.signer_token AS signerToken, command.made_by_user_id AS madeByUserId,
  COALESCE(command.interrupted_sends, 0) AS interruptedSends`;

/** The row, its signer's token unsealed. One that can't be opened any more counts as erased. */
export function withOpenToken<Row extends QueuedCommand>(row: Row): Row {
  if (row.signerToken !== null) row.signerToken = openAtRest(row.signerToken) ?? ERASED_SIGNER_TOKEN;
  return row;
}
