import { isText } from '../../../../domain/json-shape';
import { isLive } from '../../../../domain/order-lines/order-item';
import { log } from '../../../../platform/log';
import type { LocalDb } from '../../../../store/local-db';
import { readItem } from '../../../../store/orders/work-order-item';
import { CUSTOMER_REFUSED_RULE, PERMISSION_MISSING_RULE } from '../../../outbox/queue/command-state';
import { discardFlagged, retryFlagged } from '../../../outbox/queue/command-moves';
import { whoIsAtWork } from '../../../outbox/queue/enqueue';
import { headOfLane, isHeldUp, MAKES_CUSTOMER } from '../../../outbox/queue/lane-heads';
import { hasMoneyBehind } from '../../../outbox/queue/lent-names';
import { flaggedCommands, readCommand } from '../../../outbox/queue/outbox-queries';
import { type QueuedCommand, inputOf } from '../../../outbox/queue/queued-command';
import { letOrdersGoOn } from '../../customers/orders-go-on';
import { AUTHORIZATION_INVALID_RULE } from '../../signer-gate';
import { AUTO_DISCARDABLE, ORDER_LANE_KINDS } from '../../discards/discardable-kinds';
import { mendOrGiveUp } from './mend';
import { hasServiceBehind } from './service-behind';

/**
 * What was left to a person holds up no kitchen and no money. Guests who have eaten or paid change nothing about it any more:
 * it is put right or given up, and told. Only for want of a right it waits for somebody who has it.
 */
export function letServicePass(db: LocalDb): void {
  for (const { id, kind, orderId, rule, lastError } of flaggedCommands(db)) {
    if (MAKES_CUSTOMER.has(kind)) letOrdersGoOn(db, orderId);
    if (rule === CUSTOMER_REFUSED_RULE) retryOnceCorrected(db, id);
    // It was approved. Whoever is at work stands in for a signature that was no longer good when the internet came back.
    if (rule === AUTHORIZATION_INVALID_RULE) {
      retryFlagged(db, id);
      continue;
    }
    if (rule === PERMISSION_MISSING_RULE) {
      if (isOfOthers(db, id) && hasMoneyBehind(db, id)) retryFlagged(db, id);
      continue;
    }
    if (!(AUTO_DISCARDABLE.has(kind) || ORDER_LANE_KINDS.has(kind))) continue;
    const command = readCommand(db, id)!;
    if (isTakenBack(db, command)) {
      discardFlagged(db, id);
      continue;
    }
    if (!hasServiceBehind(db, command)) continue;
    log.warn('sync: gesto fermo davanti a cucina o incasso, sistemato o lasciato', { kind, id, rule });
    mendOrGiveUp(db, command, rule ?? 'command_unsendable', lastError ?? '');
  }
}

/** Whoever is at work hasn't tried it themselves yet. */
function isOfOthers(db: LocalDb, id: string): boolean {
  const { actorUserId, madeByUserId } = readCommand(db, id)!;
  const maker = actorUserId ?? madeByUserId;
  const atWork = whoIsAtWork();
  return maker !== null && atWork !== null && maker !== atWork;
}

/** The customer is on their way once more, or has been given up: then the cloud says what is to become of the invoice. */
function retryOnceCorrected(db: LocalDb, id: string): void {
  const { customerId } = JSON.parse(readCommand(db, id)!.variables) as { customerId: string };
  const head = headOfLane(db, customerId);
  if (!head || !isHeldUp(head) || !MAKES_CUSTOMER.has(head.kind)) retryFlagged(db, id);
}

/** Somebody has taken off again here what the cloud didn't want. */
function isTakenBack(db: LocalDb, command: QueuedCommand): boolean {
  if (command.kind !== 'addOrderItem' && command.kind !== 'addFreeOrderItem') return false;
  const { id } = inputOf(command);
  const line = isText(id) ? readItem(db, id) : null;
  return line !== null && !isLive(line);
}
