import type { GraphqlCallOptions } from '../../api/graphql-executor';
import { isWorkCommandKind } from '../../domain/commands/command-kinds';
import type { JsonObject } from '../../domain/json';
import { log } from '../../platform/log';
import { steadyNow } from '../../platform/steady-clock';
import { DiskError } from '../../store/db/disk-error';
import type { LocalDb } from '../../store/local-db';
import { tillInstant } from '../../store/till-time';
import { flag, markSending, markUnanswered } from '../outbox/queue/command-moves';
import type { QueuedCommand } from '../outbox/queue/queued-command';
import { callOptions } from './call-options';
import { checkClosing } from './check-closing';
import type { CommandSender, Sending } from './command-sender';
import { bringCustomerBack } from './customers/orders-go-on';
import { mutationOf, UnsendableCommandError, type Mutation } from './mutation-of';
import { retried } from './refusals/refusal';
import { settleFailure } from './refusals/settle-failure';
import type { SendOutcome } from './send-outcome';
import { cloudAuthOf, passSignerGate } from './signer-gate';

/** Sends one command and settles it by what comes back. Null when it was taken back before it could leave. */
export async function sendOne(sender: CommandSender, db: LocalDb, head: QueuedCommand): Promise<SendOutcome | null> {
  const settled = (await CHECK_FIRST[head.kind]?.(sender, db, head)) ?? null;
  if (settled) return settled;
  const atGate = await passSignerGate(sender, db, head, cloudAuthOf);
  if ('outcome' in atGate) return atGate.outcome;
  const { command, signer } = atGate;
  const options = callOptions(sender, command, signer);
  if (sender.sendWork && isWorkCommandKind(command.kind)) return sender.sendWork(sender, db, command, options);
  try {
    return await send({ sender, db, command }, mutationOf(command), options);
  } catch (error) {
    if (error instanceof UnsendableCommandError) return flagUnsendable(db, command, error);
    throw error;
  }
}

/** Others may have gone on with the order since. Null when the command may leave. */
const CHECK_FIRST: Partial<Record<string, (...of: Parameters<typeof sendOne>) => ReturnType<typeof sendOne>>> = {
  closeOrder: checkClosing,
  setOrderCustomer: async (_sender, db, head) => bringCustomerBack(db, head),
};

const UNSENDABLE = {
  command_kind_unknown: 'sync: tipo di comando che questa cassa non sa spedire, segnalato',
  command_variables_unreadable: 'sync: variabili del comando illeggibili, segnalato',
};

function flagUnsendable(db: LocalDb, { kind, id }: QueuedCommand, { rule, message }: UnsendableCommandError) {
  log.error(UNSENDABLE[rule], { kind, id, message });
  flag(db, id, `unsendable: ${message}`, rule);
  return 'flagged' as const;
}

async function send(
  sending: Sending,
  { document, variables, readAnswer, readRefusal }: Mutation,
  options: GraphqlCallOptions,
): Promise<SendOutcome> {
  const { sender, db, command } = sending;
  const { id, kind, orderId, attempts } = command;
  markSending(db, id);
  log.info('sync: comando in partenza', { kind, id, orderId, attempts });
  const askedAt = tillInstant(db);
  const startedMs = steadyNow();
  const afterMs = () => Math.round(steadyNow() - startedMs);

  try {
    let data: JsonObject;
    try {
      data = await sender.execute(document, variables, options);
    } catch (error) {
      return await settleFailure(sending, error, afterMs(), readRefusal);
    }
    const answer = data[kind];
    if (typeof answer !== 'object' || answer === null) throw new Error(`the answer carries no "${kind}"`);
    const outcome = await readAnswer({ ...sending, answer: answer as JsonObject, askedAt });
    if (outcome === 'sent') log.info('sync: comando accettato dal server', { kind, id, afterMs: afterMs() });
    return outcome;
  } catch (error) {
    // The same command goes again, and the cloud answers what it has answered already. An error that left from here would
    // end every pass at this command, and whatever was queued after it would never be sent.
    const text = 'sync: risposta arrivata, esito non registrato — si ritenta';
    if (error instanceof DiskError) {
      // However long the disk stays full, it is no refusal.
      log.warn(text, { id, kind, message: error.message });
      markUnanswered(db, id, error.message);
      return 'unanswered';
    }
    return retried({ ...sending, error: error as Error }, text);
  }
}
