import { parseJson } from '../../../../domain/json';
import { newId } from '../../../../platform/random/new-id';
import type { LocalDb } from '../../../../store/local-db';
import { OPEN_ORDER_STATUS, readOrder } from '../../../../store/orders/work-order';
import { giveUp, leaveTrace, sendAs } from '../../../outbox/queue/command-moves';
import { RETRIES_EXHAUSTED_RULE } from '../../../outbox/queue/command-state';
import type { QueuedCommand } from '../../../outbox/queue/queued-command';
import { inAnotherForm } from './in-another-form';

/** Whoever looks at the bill finds something else there than what was tapped. */
const CHANGES_BILL: ReadonlySet<string> = new Set([
  'addOrderItem',
  'addFreeOrderItem',
  'setOrderCustomer',
  'setOrderPickup',
  'setOrderDelivery',
]);

/** Whether guests are about to lose their table; those who have left or moved since look for it no more. */
export function losesTable(db: LocalDb, { kind, orderId, variables }: QueuedCommand): boolean {
  const order = kind === 'createOrder' && orderId !== null ? readOrder(db, orderId) : null;
  const { tableId = null } = (parseJson(variables) ?? {}) as { tableId?: string | null };
  return order?.status === OPEN_ORDER_STATUS && tableId !== null && order.tableId === tableId;
}

/** Whatever is found in other words, the cloud doesn't judge the same command for ever. */
export const MAX_MENDINGS = 4;

/** Sends the gesture as something that the cloud takes. False when there is no such thing. */
export const mend = (db: LocalDb, command: QueuedCommand, rule: string, error: string): boolean =>
  db.transaction(() => {
    // What was only tried again and again hasn't been put in other words yet.
    const isOpenToWords = command.attempts < MAX_MENDINGS || rule === RETRIES_EXHAUSTED_RULE;
    const form = isOpenToWords ? inAnotherForm(db, command, rule) : null;
    if (form === null) return false;
    const isTold = CHANGES_BILL.has(command.kind) || losesTable(db, command);
    sendAs(db, command, isTold ? { ...form, id: newId() } : form, error);
    if (isTold) leaveTrace(db, command, rule, error);
    return true;
  });

/** The same, or else gives it up: nobody waits for it any longer. */
export function mendOrGiveUp(db: LocalDb, command: QueuedCommand, rule: string, error: string): void {
  if (!mend(db, command, rule, error)) giveUp(db, command.id, rule, error);
}
