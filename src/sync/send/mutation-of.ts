import type { CommandVariables } from '../../api/operations/tills/command';
import { isRecord, parseJson } from '../../domain/json';
import type { QueuedCommand } from '../outbox/queue/queued-command';
import { transportFor, type CommandTransport } from './command-transports';

type UnsendableRule = 'command_kind_unknown' | 'command_variables_unreadable';

/** The command can't become a mutation, however often it is tried. */
export class UnsendableCommandError extends Error {
  override readonly name = 'UnsendableCommandError';
  readonly rule: UnsendableRule;

  constructor(rule: UnsendableRule, message: string) {
    super(message);
    this.rule = rule;
  }
}

export interface Mutation extends CommandTransport {
  variables: CommandVariables;
}

type Addition = (command: QueuedCommand) => object;

/** The order may have changed elsewhere meanwhile: the cloud then asks which came first. */
const whenItHappened: Addition = ({ occurredAt }) => ({ reconcile: { occurredAt } });

const ADDITIONS: Partial<Record<string, Addition>> = {
  closeOrder: whenItHappened,
  cancelOrder: whenItHappened,
  // Somebody else may have entered the same customer.
  createCustomer: () => ({ adoptExisting: true }),
};

export function mutationOf(command: QueuedCommand): Mutation {
  const { id, kind } = command;
  const transport = transportFor(kind);
  if (!transport) throw new UnsendableCommandError('command_kind_unknown', `this till cannot send a "${kind}" command`);
  const stored = parseJson(command.variables);
  const problem = stored === undefined ? 'not readable JSON' : isRecord(stored) ? null : 'not an object';
  if (problem) {
    const message = `the variables of command ${id} are ${problem}`;
    throw new UnsendableCommandError('command_variables_unreadable', message);
  }
  return { ...transport, variables: { input: { ...(stored as object), ...ADDITIONS[kind]?.(command) } } };
}
