import { DiskError } from '../../../store/db/disk-error';
import type { LocalDb } from '../../../store/local-db';
import { log } from '../../../platform/log';
import { OPEN_ORDER_STATUS, readOrder } from '../../../store/orders/work-order';
import type { OrderSnapshot } from '../../snapshots/order-snapshot';
import {
  flag,
  markDone,
  markDoneWithNotice,
  markRetry,
  markSending,
  markUnanswered,
  notePrinted,
  retryBehind,
  sendAs,
} from '../../outbox/queue/command-moves';
import { isFirstInLane } from '../../outbox/queue/next-sendable';
import { tableLaneToWaitFor } from '../../outbox/queue/lanes-to-wait-for';
import { inputOf, type QueuedCommand } from '../../outbox/queue/queued-command';
import { applyHeldSnapshot, dropHeldSnapshot } from '../../snapshots/held-snapshots';
import { markTakenByMother } from '../../snapshots/taken-by-mother';
import { adoptionFor, adoptServerOrderId, mergeOrderInto } from '../../cloud-ids/order-id-adoption';
import type { CommandSender } from '../command-sender';
import { messageOf } from '../../../domain/message-of';
import { closeOrderClosedElsewhere } from '../refusals/closed-elsewhere';
import type { SendOutcome } from '../send-outcome';
import { motherAuthOf, passSignerGate } from '../signer-gate';
import type { ForwardedCommand, ForwardRefusal, HandheldLink, MotherAnswer } from './forwarded-command';
import { tellInHerPlace } from './in-her-place';
import { toForwarded, type ProductPrice } from './to-forwarded';

interface ToMother {
  link: HandheldLink;
  sender: CommandSender;
  actorUserId: string;
  adopt: OrderSnapshot | null;
  productPrice: ProductPrice;
  sendToCloud(): Promise<SendOutcome | null>;
}

/** The command may be about a dish that the cloud heard of from here, and that she has yet to read. */
const MAY_BE_BEHIND: readonly ForwardRefusal[] = ['invalid', 'unknown_order'];

/** Hands a command to the mother till, whose word settles it: she tells the cloud. Null when it may not leave now. */
export async function forward(db: LocalDb, head: QueuedCommand, to: ToMother): Promise<SendOutcome | null> {
  const atGate = await passSignerGate(to.sender, db, head, motherAuthOf);
  if ('outcome' in atGate) return atGate.outcome;
  const { command, signer } = atGate;
  // She may be another device than a moment ago, and has to hear first of what the one before had taken.
  if (!isFirstInLane(db, command.id)) return null;
  const { id, kind } = command;
  let forwarded: ForwardedCommand;
  try {
    forwarded = toForwarded(db, command, { ...to, signerToken: signer.kind === 'token' ? signer.token : undefined });
  } catch (error) {
    if (error instanceof DiskError) throw error;
    flag(db, id, `unsendable: ${messageOf(error)}`, 'command_variables_unreadable');
    return 'flagged';
  }
  markSending(db, id);
  log.info('lan: comando alla cassa madre', { kind, id, adopt: to.adopt !== null });
  const answer = await to.link.send(forwarded, to.adopt);
  // Another device has her place since.
  if (isUnknownOrder(answer) && command.orderId !== null && tellInHerPlace(db, command.orderId) > 0) {
    markRetry(db, id, 'lan: the mother till has yet to hear of the order');
    return 'retried';
  }
  if (answer !== 'unreachable' && answer.result === 'merged' && keepsApart(db, command)) return 'retried';
  if (answer !== 'unreachable' && answer.result === 'refused' && MAY_BE_BEHIND.includes(answer.reason)) {
    const outcome = await to.sendToCloud();
    // Given up, an order would take along all that its guests have ordered.
    if (outcome !== 'unanswered' || kind === 'createOrder' || answer.reason === 'unknown_order') return outcome;
  }
  return settle(db, command, answer);
}

const isUnknownOrder = (answer: MotherAnswer) =>
  answer !== 'unreachable' && answer.result === 'refused' && answer.reason === 'unknown_order';

/**
 * Two parties that had the same table one after the other are two bills. Joined, the first would end the other's order with
 * its own end, and new guests would have their dishes on the bill of those who have moved away.
 */
function keepsApart(db: LocalDb, command: QueuedCommand): boolean {
  const { id, kind, orderId, attempts } = command;
  const input = inputOf<{ tableId?: string | null }>(command);
  if (kind !== 'createOrder' || orderId === null || input.tableId == null) return false;
  if (readOrder(db, orderId)?.status !== OPEN_ORDER_STATUS) {
    sendAs(db, command, { variables: { ...input, tableId: null } }, 'lan: others have the table');
    return true;
  }
  // Whoever still sits there after she has heard of that sits there.
  const leaving = attempts === 0 ? tableLaneToWaitFor(db, input.tableId, orderId) : null;
  if (leaving !== null) retryBehind(db, id, leaving, 'lan: the mother till has yet to hear that the table is free');
  return leaving !== null;
}

function settle(db: LocalDb, command: QueuedCommand, answer: MotherAnswer): SendOutcome {
  const { id, kind } = command;
  if (answer === 'unreachable') {
    markUnanswered(db, id, 'lan: no ack from the mother till');
    return 'unanswered';
  }
  if (answer.result === 'refused') return settleRefused(db, command, answer.reason);
  // What the cloud last said of the order isn't shown while this is unsettled, but kept: she may not have read it yet.
  if (command.orderId !== null) applyHeldSnapshot(db, command.orderId);
  const { notice } = answer;
  if (notice !== undefined) {
    log.warn('lan: la cassa madre ha accettato il comando ma non ha stampato', { id, kind, notice });
  }
  db.transaction(() => {
    if (answer.result !== 'accepted') followMother(db, command, answer.orderId);
    if (notice !== undefined) return markDoneWithNotice(db, id, notice);
    markDone(db, id);
    if (answer.printed) notePrinted(db, id);
    // Dishes whose sheet didn't come out may be sent again should she be gone.
    markTakenByMother(db, id);
  });
  // The cloud hears of this from the mother till, so what it had said of the order before is no news any more.
  if (command.orderId !== null) dropHeldSnapshot(db, command.orderId);
  return 'sent';
}

/** Puts the order where the mother has it: two people may have opened the same table. */
function followMother(db: LocalDb, { orderId }: QueuedCommand, herOrderId: string | null): void {
  if (herOrderId === null) return;
  const adoption = adoptionFor(db, orderId, herOrderId);
  if (adoption.kind === 'rename') adoptServerOrderId(db, adoption.from, adoption.to);
  if (adoption.kind === 'collision') mergeOrderInto(db, adoption.from, adoption.to);
}

function settleRefused(db: LocalDb, { id, kind, orderId }: QueuedCommand, reason: ForwardRefusal): SendOutcome {
  if (reason === 'order_not_open' && orderId !== null) {
    db.transaction(() => closeOrderClosedElsewhere(db, orderId, 'order_not_open: closed on the mother till'));
    log.warn('lan: ordine chiuso sulla cassa madre, chiuso anche qui e corsia scartata', { id, kind, orderId });
    return 'flagged';
  }
  log.error('lan: la cassa madre rifiuta il comando, segnalato', { kind, id, reason });
  flag(db, id, `refused by the mother till: ${reason}`, `lan_${reason}`);
  return 'flagged';
}
