import type { LocalDb } from '../../../../store/local-db';
import { pendingKinds, queuedInLane } from '../../../outbox/queue/outbox-queries';
import type { QueuedCommand } from '../../../outbox/queue/queued-command';

const KITCHEN: ReadonlySet<string> = new Set(['submitOrder', 'sendOrderCourse']);
const SERVICE: ReadonlySet<string> = new Set([...KITCHEN, 'recordPayment', 'closeOrder']);

/** Whether the kitchen or the guests' money waits behind the command. */
export const hasServiceBehind = (db: LocalDb, { seq, orderId }: Pick<QueuedCommand, 'seq' | 'orderId'>): boolean =>
  orderId !== null &&
  pendingKinds(db, orderId).some((kind) => SERVICE.has(kind)) &&
  queuedInLane(db, orderId).some((behind) => behind.seq > seq && SERVICE.has(behind.kind));

/** Whether the kitchen waits for the command itself, or the kitchen or the guests' money for one behind it. */
export const isServiceWaiting = (db: LocalDb, command: Pick<QueuedCommand, 'seq' | 'orderId' | 'kind'>): boolean =>
  KITCHEN.has(command.kind) || hasServiceBehind(db, command);
