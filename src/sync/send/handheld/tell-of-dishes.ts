import { PosOrderDocument } from '../../../api/operations/orders/orders';
import { isRecord, parseJson } from '../../../domain/json';
import { log } from '../../../platform/log';
import { steadyNow } from '../../../platform/steady-clock';
import type { LocalDb } from '../../../store/local-db';
import { doneInLane } from '../../outbox/queue/outbox-queries';
import type { QueuedCommand } from '../../outbox/queue/queued-command';
import { readServerSnapshot } from '../../snapshots/server-snapshots';
import { callOptions } from '../call-options';
import type { CommandSender } from '../command-sender';
import { mutationOf } from '../mutation-of';
import { settleFailure } from '../refusals/settle-failure';
import type { SendOutcome } from '../send-outcome';

const MAKES_DISH = ['addOrderItem', 'addFreeOrderItem', 'updateOrderItem', 'setOrderItemModifiers'];

/**
 * The mother till tells the cloud of the dishes that she took from here, and she may be gone before she has. A send that
 * names them would pass them over, and nobody would cook them: so the cloud hears of them from here first, under the ids
 * by which it knows a command that comes twice. Null when the send may leave.
 */
export async function tellOfDishes(
  sender: CommandSender,
  db: LocalDb,
  send: QueuedCommand,
): Promise<SendOutcome | null> {
  const startedMs = steadyNow();
  try {
    const missing = await missingDishes(sender, db, send);
    for (const command of missing.size > 0 ? doneInLane(db, send.orderId!) : []) {
      if (!isAbout(command, missing)) continue;
      log.info('lan: piatto della cassa madre detto al server dal palmare', { kind: command.kind, id: command.id });
      const { document, variables } = mutationOf(command);
      await sender.execute(document, variables, callOptions(sender, command, { kind: 'none' }));
    }
    return null;
  } catch (error) {
    return settleFailure({ sender, db, command: send }, error, Math.round(steadyNow() - startedMs));
  }
}

async function missingDishes(sender: CommandSender, db: LocalDb, { orderId, variables }: QueuedCommand) {
  const input = parseJson(variables);
  const itemIds = isRecord(input) && Array.isArray(input.itemIds) ? input.itemIds.map(String) : [];
  const missing = new Set(itemIds);
  const forget = (known: readonly { id: string }[]) => known.forEach(({ id }) => missing.delete(id));
  forget((orderId !== null && readServerSnapshot(db, orderId)?.items) || []);
  if (missing.size === 0) return missing;
  const asked = { id: orderId!, locationId: String((input as { locationId: unknown }).locationId) };
  const { order } = await sender.execute(PosOrderDocument, asked, { timeoutMs: sender.timeoutMs });
  // An order that it doesn't know yet waits for the mother till.
  if (order === null) missing.clear();
  else forget(order.items);
  return missing;
}

/** The courses go along: a dish may stand in one that only the mother till knows. */
function isAbout({ kind, variables, signerUserId }: QueuedCommand, dishes: ReadonlySet<string>): boolean {
  if (kind === 'addOrderCourse') return true;
  const input = parseJson(variables);
  // What somebody has signed for is hers to tell: their signature has gone with it.
  return MAKES_DISH.includes(kind) && signerUserId === null && isRecord(input) && dishes.has(String(input.id));
}
