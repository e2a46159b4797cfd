import { isForwardableKind } from '../../../../domain/commands/command-kinds';
import { isLive } from '../../../../domain/order-lines/order-item';
import { messageOf } from '../../../../domain/message-of';
import type { LocalDb } from '../../../../store/local-db';
import { log } from '../../../../platform/log';
import { OPEN_ORDER_STATUS, readOrder, resolveOrderId } from '../../../../store/orders/work-order';
import { DiskError } from '../../../../store/db/disk-error';
import { houseInstant } from '../../../../store/server-clock';
import { readItem } from '../../../../store/orders/work-order-item';
import { currentLineId } from '../../../../sync/cloud-ids/line-renames';
import type { ForwardedGesture } from '../../../../sync/gestures/gesture';
import { NO_SHEETS, type SheetPrintResult } from '../../../../sync/gestures/kitchen/till-sheets';
import { markCommandPrinted } from '../../../../sync/outbox/printed-commands';
import { inputOf } from '../../../../sync/outbox/queue/queued-command';
import { readCommand } from '../../../../sync/outbox/queue/outbox-queries';
import type {
  ForwardedCommand,
  ForwardOutcome,
  ForwardRefusal,
} from '../../../../sync/send/handheld/forwarded-command';
import { openForwardedOrder } from './new-order';
import { REPLAYS, type ForwardableKind } from './replay-by-kind';

export interface AppliedCommand {
  outcome: ForwardOutcome;
  print: SheetPrintResult;
}

/** Does on this till what somebody did on a handheld, and takes it over for the cloud. */
export function applyForwardedCommand(
  db: LocalDb,
  command: ForwardedCommand,
  forwardingTerminalId: string,
): AppliedCommand {
  const { id: commandId, kind } = command;
  const known = readCommand(db, commandId);
  if (known) {
    const sheets = inputOf<{ printedByTerminal?: boolean }>(known).printedByTerminal ? 1 : 0;
    return { outcome: doneIn(db, command, known.orderId), print: { sheets, notice: null } };
  }
  if (!isForwardableKind(kind)) return refused('not_forwardable');
  const { occurredAt, actorUserId, variables, signerToken } = command;
  const on: ForwardedGesture = {
    commandId,
    occurredAt,
    actorUserId,
    forwardingTerminalId,
    variables,
    ...(signerToken !== undefined && { signerToken }),
  };
  try {
    // Another device did, which had this one's place before.
    if (variables.printedByTerminal === true) markCommandPrinted(db, commandId, houseInstant());
    return kind === 'createOrder' ? notPrinted(openForwardedOrder(db, on)) : replay(db, kind, command, on);
  } catch (error) {
    // Nothing is wrong with the gesture: unanswered, it comes again or takes another way.
    if (error instanceof DiskError) throw error;
    log.warn('madre: gesto inoltrato rifiutato', { commandId, kind, error: messageOf(error) });
    return refused('invalid');
  }
}

function replay(
  db: LocalDb,
  kind: keyof typeof REPLAYS,
  command: ForwardedCommand,
  on: ForwardedGesture,
): AppliedCommand {
  const { orderId: askedId, line } = command;
  const orderId = askedId === null ? null : resolveOrderId(db, askedId);
  const order = orderId === null ? null : readOrder(db, orderId);
  if (!order) return refused('unknown_order');
  const made = madeAlready(db, kind, on);
  if (made) return notPrinted(doneIn(db, command, made.orderId));
  if (order.status !== OPEN_ORDER_STATUS) return refused('order_not_open');
  const isRenamed = order.id !== askedId;
  const print = REPLAYS[kind](db, order, isRenamed ? readdressed(on, order.id) : on, line) ?? NO_SHEETS;
  return { outcome: isRenamed ? { result: 'merged', orderId: order.id } : { result: 'accepted' }, print };
}

const MAKES_LINE: readonly ForwardableKind[] = [
  'addOrderItem',
  'addFreeOrderItem',
  'addOrderCourse',
  'applyOrderDiscount',
];

/**
 * The handheld had reached the cloud and missed its answer: done again, a dish that is in the kitchen would be new. And two
 * people may take off the same dish.
 */
function madeAlready(db: LocalDb, kind: ForwardableKind, { variables: { id } }: ForwardedGesture) {
  const line = typeof id === 'string' ? readItem(db, currentLineId(id)) : null;
  if (kind === 'removeOrderItem') return line && !isLive(line) ? line : null;
  return MAKES_LINE.includes(kind) ? line : null;
}

/**
 * The handheld puts its whole order into the one that is named here. A device that had this till's place for a while may have
 * put the gesture into another order than this till did: where both orders are here, they are two bills and stay apart.
 */
const doneIn = (db: LocalDb, { orderId: askedId }: ForwardedCommand, orderId: string | null): ForwardOutcome => ({
  result: 'duplicate',
  orderId: askedId !== null && readOrder(db, askedId) ? askedId : orderId,
});

/** A command that finds its line by the line's own id names no order, and the cloud would refuse it for naming one. */
const readdressed = (on: ForwardedGesture, orderId: string): ForwardedGesture =>
  'orderId' in on.variables ? { ...on, variables: { ...on.variables, orderId } } : on;

const notPrinted = (outcome: ForwardOutcome): AppliedCommand => ({ outcome, print: NO_SHEETS });
const refused = (reason: ForwardRefusal) => notPrinted({ result: 'refused', reason });
