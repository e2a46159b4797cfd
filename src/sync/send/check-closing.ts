import { PosOrderDocument, type ServerOrder } from '../../api/operations/orders/orders';
import { PosOneOrderPaymentsDocument } from '../../api/operations/payments/payments';
import { isRecord, parseJson } from '../../domain/json';
import { log } from '../../platform/log';
import { steadyNow } from '../../platform/steady-clock';
import type { LocalDb } from '../../store/local-db';
import { isLive } from '../../domain/order-lines/order-item';
import { orderTotalsOf } from '../../store/orders/order-totals';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { remainingCentsOf } from '../../store/payments/collected-money';
import { OPEN_ORDER_STATUS } from '../../store/orders/work-order';
import { unpaidCentsOf } from '../../store/payments/payment-history';
import { replaceServerOrderPayments } from '../../store/payments/server-payments';
import { tillInstant } from '../../store/till-time';
import { discardFlagged, flag, letPaymentsPass } from '../outbox/queue/command-moves';
import { UNPAID_CLOSING_RULE } from '../outbox/queue/command-state';
import { givenBackCentsAt, readCommand, refusedCommands } from '../outbox/queue/outbox-queries';
import type { QueuedCommand } from '../outbox/queue/queued-command';
import { noteOutcomeFacts } from '../outbox/queue/unseen-outcomes';
import { toServerPayments } from '../pull/pull-payments';
import { applyHeldIfSettled, holdAnswerSnapshot } from '../snapshots/held-snapshots';
import { toSnapshot } from '../snapshots/to-snapshot';
import type { CommandSender } from './command-sender';
import { addDifference, soldLines } from './refusals/mending/add-difference';
import { settleFailure } from './refusals/settle-failure';
import type { SendOutcome } from './send-outcome';

interface Figures {
  order: ServerOrder;
  askedAt: string;
}

/**
 * A till closes a bill by what it knows, and others may have gone on with it. Another has added dishes, or the cloud refused
 * a payment that was then given up: the closing is withdrawn, and the order comes back open with what is missing. Or dishes
 * were taken off that the guests had paid for: their money stays on the bill. Null when the closing may leave.
 */
export async function checkClosing(
  sender: CommandSender,
  db: LocalDb,
  head: QueuedCommand,
): Promise<SendOutcome | null> {
  const startedMs = steadyNow();
  let figures: Figures | 'retried' | null;
  try {
    figures = await settleOrReadDue(sender, db, head);
  } catch (error) {
    return isQueued(db, head) ? settleFailure({ sender, db, command: head }, error, steadyNow() - startedMs) : null;
  }
  if (figures === 'retried') return figures;
  if (figures === null || !isQueued(db, head)) return null;
  withdraw(db, head, figures);
  return 'flagged';
}

/** Somebody may have settled the command while the cloud was asked. */
function isQueued(db: LocalDb, { id }: QueuedCommand): boolean {
  const state = readCommand(db, id)?.state;
  return state === 'pending' || state === 'sending';
}

/**
 * What is still due. First the bill grows by what was paid beyond it. Null where nothing is due, and for an order that isn't
 * open any more: the cloud says so to the closing itself. Retried when money on its way leaves before the closing.
 */
async function settleOrReadDue(
  sender: CommandSender,
  db: LocalDb,
  head: QueuedCommand,
): Promise<Figures | 'retried' | null> {
  const { id, variables } = head;
  const input = parseJson(variables);
  if (!isRecord(input) || typeof input.orderId !== 'string' || typeof input.locationId !== 'string') return null;
  const asked = { id: input.orderId, locationId: input.locationId };
  const options = { timeoutMs: sender.timeoutMs };
  const askedAt = tillInstant(db);
  const { order } = await sender.execute(PosOrderDocument, asked, options);
  if (order?.status !== OPEN_ORDER_STATUS) return null;
  const seen = readItems(db, order.id);
  const overpaidCents = order.paidCents - order.totalCents;
  const givenBackCents = givenBackCentsAt(db, id);
  // What a colleague took that this till hadn't heard of is the guests': whoever closes is told to give it back.
  const keptCents = givenBackCents > 0 ? orderTotalsOf(seen).totalCents : order.paidCents;
  const missingCents = Math.min(overpaidCents - givenBackCents, keptCents - order.totalCents);
  if (missingCents > 0) {
    const paidFor = soldLines(seen);
    await addDifference({ sender, db }, order, { missingCents, locationId: asked.locationId, paidFor, key: id });
  }
  if (overpaidCents >= givenBackCents) return null;
  // A card may have been answered for after the bill was closed here: once it is closed there, it takes no money.
  if (isQueued(db, head) && letPaymentsPass(db, head)) return 'retried';

  const listAskedAt = tillInstant(db);
  const answer = await sender.execute(PosOneOrderPaymentsDocument, asked, options);
  if (answer.order) replaceServerOrderPayments(db, order.id, toServerPayments(answer.order), listAskedAt);
  // No open bill tells that guests had money back: what is due beyond that is told once it is closed.
  if (givenBackCents > 0) return null;
  return unpaidCentsOf(db, order) > 0 && !wasPaidAsSeen(db, order) ? { order, askedAt } : null;
}

/**
 * Guests have paid all that this till showed them. What the cloud has more is the till's own gesture that it refused, or a
 * price that the office raised: nobody runs after them for that, and the closing tells of it.
 */
const wasPaidAsSeen = (db: LocalDb, order: ServerOrder): boolean =>
  remainingCentsOf(db, order.id, orderTotalsOf(readItems(db, order.id)).totalCents) === 0 && !hasGrown(db, order);

/** Whether a colleague has put more on the bill since: another dish, one more of the same, an extra, a discount taken back. */
function hasGrown(db: LocalDb, { id: orderId, items }: ServerOrder): boolean {
  const seen = readItems(db, orderId).filter(isLive);
  const there = items.filter(isLive);
  const unitsSeen = (dishId: string) =>
    unitsOf(seen.filter(({ id, parentId }) => id === dishId || parentId === dishId));
  const hasMore = (line: (typeof there)[number]) =>
    unitsOf([line, ...line.modifiers.filter(isLive)]) > unitsSeen(line.id);
  const isGone = ({ id, type }: WorkOrderItem) => type === 'discount' && there.every((line) => line.id !== id);
  return [...there.filter(hasMore), ...seen.filter(isGone)].some((line) => !wasRefused(db, orderId, line));
}

const unitsOf = (lines: readonly { quantity: number }[]) => lines.reduce((sum, { quantity }) => sum + quantity, 0);

/** What was done here to the line, and the cloud wouldn't have. */
const wasRefused = (db: LocalDb, orderId: string, { id, type }: Pick<WorkOrderItem, 'id' | 'type'>): boolean =>
  refusedCommands(db, orderId).some(
    ({ kind, variables }) => variables.includes(id) || (type === 'cover' && kind === 'setOrderPeople'),
  );

function withdraw(db: LocalDb, { id }: QueuedCommand, { order, askedAt }: Figures): void {
  const { id: orderId, totalCents, paidCents } = order;
  log.warn('sync: conto non ancora pagato del tutto, chiusura ritirata', { id, orderId, totalCents, paidCents });
  db.transaction(() => {
    noteOutcomeFacts(db, id, { cents: unpaidCentsOf(db, order) });
    flag(db, id, `${UNPAID_CLOSING_RULE}: ${paidCents} of ${totalCents} cents are paid`, UNPAID_CLOSING_RULE);
    discardFlagged(db, id);
    db.run('UPDATE work_order SET status = ? WHERE id = ?', [OPEN_ORDER_STATUS, orderId]);
    holdAnswerSnapshot(db, toSnapshot(order, askedAt));
    applyHeldIfSettled(db, orderId);
  });
}
