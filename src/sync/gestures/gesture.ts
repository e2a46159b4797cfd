import { newId } from '../../platform/random/new-id';
import type { LocalDb } from '../../store/local-db';
import { OPEN_ORDER_STATUS, readOrder, upsertOrder, type WorkOrder } from '../../store/orders/work-order';
import { houseInstant } from '../../store/server-clock';
import type { CommandRecord } from '../outbox/commands/command-record';
import type { OnOrder } from '../outbox/commands/order-commands';
import { markCommandPrinted } from '../outbox/printed-commands';
import { enqueue } from '../outbox/queue/enqueue';
import { RefusedGestureError } from './refused-gesture';

/** What somebody did on a handheld, as its mother till does it again. */
export interface ForwardedGesture {
  commandId: string;
  occurredAt: string;
  actorUserId: string | null;
  forwardingTerminalId: string;
  variables: Readonly<Record<string, unknown>>;
  /** Of the account that approved the gesture on the handheld. */
  signerToken?: string;
}

export const gestureTime = (forwarded?: ForwardedGesture) => forwarded?.occurredAt ?? houseInstant();

/** The id of what the gesture makes. The handheld has given it one already, and the cloud will know it by that. */
export function newEntityId(forwarded?: ForwardedGesture): string {
  if (forwarded === undefined) return newId();
  const { id } = forwarded.variables;
  if (typeof id !== 'string') throw new Error(`Forwarded command ${forwarded.commandId} has no entity id`);
  return id;
}

/** Queues what a gesture tells the cloud. */
export type Queue = (command: CommandRecord) => void;

/** One gesture: what `write` writes and the commands it queues land together or not at all, under one instant. */
export function asOneGesture<Result>(
  db: LocalDb,
  forwarded: ForwardedGesture | undefined,
  write: (occurredAt: string, queue: Queue) => Result,
): Result {
  const occurredAt = gestureTime(forwarded);
  const queue: Queue = (command) => enqueue(db, forwarded ? asForwarded(db, command, forwarded) : command);
  return db.transaction(() => write(occurredAt, queue));
}

/** One gesture on an open order. */
export const changeOrder = <Result>(
  db: LocalDb,
  orderId: string,
  forwarded: ForwardedGesture | undefined,
  change: (order: WorkOrder, on: OnOrder, queue: Queue) => Result,
): Result =>
  asOneGesture(db, forwarded, (occurredAt, queue) => {
    const order = requireOpenOrder(db, orderId);
    return change(order, { orderId, locationId: order.locationId, occurredAt }, queue);
  });

/** Writes the order with what the gesture changes about it, as changed at the gesture's instant. */
export const rewriteOrder = (db: LocalDb, order: WorkOrder, on: OnOrder, changes: Partial<WorkOrder> = {}) =>
  upsertOrder(db, { ...order, ...changes, localUpdatedAt: on.occurredAt });

export function requireOpenOrder(db: LocalDb, orderId: string): WorkOrder {
  const order = requireOrder(db, orderId);
  if (order.status !== OPEN_ORDER_STATUS) {
    const message = `Order ${orderId} is ${order.status}, not open: the till cannot act on it`;
    throw new RefusedGestureError('order_not_open', message);
  }
  return order;
}

export function requireOrder(db: LocalDb, orderId: string): WorkOrder {
  const order = readOrder(db, orderId);
  if (order === null) throw new Error(`No local order ${orderId}: the till cannot act on an order it does not hold`);
  return order;
}

/**
 * A handheld's command leaves as the handheld made it, under its id, time and person: only so does the cloud know it
 * again when it comes by another way too.
 */
function asForwarded(db: LocalDb, record: CommandRecord, forwarded: ForwardedGesture): CommandRecord {
  const { commandId, occurredAt, actorUserId, forwardingTerminalId, signerToken = null } = forwarded;
  const printedHere = record.variables.printedByTerminal === true;
  if (printedHere) markCommandPrinted(db, commandId, houseInstant());
  const variables = printedHere ? { ...forwarded.variables, printedByTerminal: true } : { ...forwarded.variables };
  return { ...record, id: commandId, occurredAt, actorUserId, forwardingTerminalId, signerToken, variables };
}
