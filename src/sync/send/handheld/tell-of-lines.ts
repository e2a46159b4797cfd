import { PosOrderDocument } from '../../../api/operations/orders/orders';
import { log } from '../../../platform/log';
import { steadyNow } from '../../../platform/steady-clock';
import type { LocalDb } from '../../../store/local-db';
import { markUnanswered } from '../../outbox/queue/command-moves';
import { doneInLane } from '../../outbox/queue/outbox-queries';
import { type QueuedCommand, inputOf } from '../../outbox/queue/queued-command';
import { heldSnapshot } from '../../snapshots/held-snapshots';
import { readServerSnapshot } from '../../snapshots/server-snapshots';
import { takenByMother } from '../../snapshots/taken-by-mother';
import { callOptions } from '../call-options';
import type { CommandSender } from '../command-sender';
import { mutationOf } from '../mutation-of';
import { settleFailure } from '../refusals/settle-failure';
import type { SendOutcome } from '../send-outcome';
import { signerAuthOf } from '../signer-gate';

/** Where a command names lines that were there before it. */
const NAMES_LINES: Partial<Record<string, string>> = {
  addOrderItem: 'courseItemId',
  updateOrderItem: 'id',
  removeOrderItem: 'id',
  setOrderItemModifiers: 'id',
  sendOrderCourse: 'courseItemId',
  submitOrder: 'itemIds',
  reorderOrderItems: 'itemIds',
};
const MAKES_LINE = ['addOrderItem', 'addFreeOrderItem', 'updateOrderItem', 'setOrderItemModifiers'];

/**
 * The mother till tells the cloud of the lines that she took from here, and she may be gone before she has. The cloud would
 * refuse a command about one, and pass a dish over that is sent to the kitchen: so it hears of them from here first, under
 * the ids by which it knows a command that comes twice. Null when the command may leave.
 */
export async function tellOfLines(
  sender: CommandSender,
  db: LocalDb,
  head: QueuedCommand,
): Promise<SendOutcome | null> {
  const named = linesNamedIn(head);
  if (named.length === 0 || head.orderId === null) return null;
  const startedMs = steadyNow();
  try {
    const missing = await missingLines(sender, db, head, named);
    for (const command of missing.size > 0 ? doneInLane(db, head.orderId) : []) {
      if (!isAbout(command, missing)) continue;
      const signer = await signerAuthOf(sender, command);
      // When nobody can sign for it any more, it is hers to tell.
      if (signer.kind === 'gone') continue;
      if (signer.kind === 'unanswered') {
        markUnanswered(db, head.id, signer.error);
        return 'unanswered';
      }
      log.info('lan: riga della cassa madre detta al server dal palmare', { kind: command.kind, id: command.id });
      const { document, variables } = mutationOf(command);
      await sender.execute(document, variables, callOptions(sender, command, signer));
    }
    return null;
  } catch (error) {
    return settleFailure({ sender, db, command: head }, error, Math.round(steadyNow() - startedMs));
  }
}

function linesNamedIn(command: QueuedCommand): string[] {
  const named = inputOf(command)[NAMES_LINES[command.kind] ?? ''];
  return [named ?? []].flat().map(String);
}

async function missingLines(sender: CommandSender, db: LocalDb, head: QueuedCommand, named: readonly string[]) {
  const orderId = head.orderId!;
  const missing = new Set(named);
  const forget = (known: readonly { id: string }[]) => known.forEach(({ id }) => missing.delete(id));
  // When the two agreed on the bill, the stored copy is this handheld's own: what cost nothing may be in it all the same.
  const { made } = takenByMother(db, orderId);
  forget((readServerSnapshot(db, orderId)?.items ?? []).filter(({ id }) => !made.has(id)));
  forget(heldSnapshot(db, orderId)?.items ?? []);
  if (missing.size === 0) return missing;
  const asked = { id: orderId, locationId: String(inputOf(head).locationId) };
  const { order } = await sender.execute(PosOrderDocument, asked, { timeoutMs: sender.timeoutMs });
  // An order that it doesn't know yet waits for the mother till.
  if (order === null) missing.clear();
  else forget(order.items);
  return missing;
}

/** The courses go along: a dish may stand in one that only the mother till knows. */
function isAbout(command: QueuedCommand, lines: ReadonlySet<string>): boolean {
  return (
    command.kind === 'addOrderCourse' || (MAKES_LINE.includes(command.kind) && lines.has(String(inputOf(command).id)))
  );
}
