import type { ServerOrder } from '../../../api/operations/orders/orders';
import { parseJson } from '../../../domain/json';
import { businessDayOf } from '../../../domain/time/business-day';
import { houseZone } from '../../../domain/time/house-zone';
import type { LocalDb } from '../../../store/local-db';
import { log } from '../../../platform/log';
import { clearDivergence, recordDivergence } from '../../../store/orders/divergence';
import { orderTotals } from '../../../store/orders/order-totals';
import { OPEN_ORDER_STATUS, readOrder } from '../../../store/orders/work-order';
import { readItems } from '../../../store/orders/work-order-item';
import { unpaidCentsOf } from '../../../store/payments/payment-history';
import { tillInstant } from '../../../store/till-time';
import { rememberLineRenames } from '../../cloud-ids/line-renames';
import {
  flag,
  flagUnderNewId,
  leaveTrace,
  markDone,
  markDoneWithNotice,
  sendAnew,
} from '../../outbox/queue/command-moves';
import { OVERPAID_CLOSING_RULE, UNPAID_CLOSING_RULE } from '../../outbox/queue/command-state';
import { hasSendable } from '../../outbox/queue/next-sendable';
import { givenBackCentsAt, hasUnsettledCommands } from '../../outbox/queue/outbox-queries';
import type { QueuedCommand } from '../../outbox/queue/queued-command';
import { noteOutcomeFacts } from '../../outbox/queue/unseen-outcomes';
import { saveServerSnapshot } from '../../snapshots/server-snapshots';
import { applyHeldIfSettled, holdAnswerSnapshot } from '../../snapshots/held-snapshots';
import { adoptServerLineIds } from '../../cloud-ids/line-id-adoption';
import { localOrderSnapshot } from '../../snapshots/local-order-snapshot';
import { adoptionFor, adoptServerOrderId, type OrderIdAdoption } from '../../cloud-ids/order-id-adoption';
import { toSnapshot } from '../../snapshots/to-snapshot';
import { losesTable } from '../refusals/mending/mend';
import { unreadable, type Accepted, type AnswerReading } from './accepted';

export const readOrderAnswer: AnswerReading = (accepted) => {
  const { db, command } = accepted;
  const order = orderOf(accepted);
  const adoption = adoptionFor(db, command.orderId, order.id);
  if (adoption.kind !== 'none' && hasLostItsTable(accepted, adoption, order)) return openWithoutTable(accepted);
  if (adoption.kind !== 'none' && isInCloud(db, adoption.from)) return leaveOnOtherBill(accepted, adoption);
  if (adoption.kind === 'collision') return flagDiverged(accepted, adoption);

  const renamedLines = db.transaction(() => {
    if (adoption.kind === 'rename') {
      const { from, to } = adoption;
      log.info("sync: il server ha rinominato l'ordine", { from, to });
      adoptServerOrderId(db, from, to);
    }
    settle(db, command, order);
    const renames = command.orderId === null ? [] : adoptServerLineIds(db, command, order);
    if (command.orderId !== null) confirmOrder(db, command, order);
    // Nobody lists an order that is closed: were the app to end before this, the till would never hear how it ended.
    holdSnapshot(accepted, order);
    return renames;
  });
  rememberLineRenames(renamedLines);
  return 'sent';
};

/**
 * Somebody may have ordered, or taken a dish off, between the till's last look at the bill and its closing. What the guests
 * had back by then isn't paid.
 */
function settle(db: LocalDb, { id, kind }: QueuedCommand, order: ServerOrder): void {
  if (kind !== 'closeOrder') return markDone(db, id);
  const { id: orderId, paidCents } = order;
  const givenBackCents = givenBackCentsAt(db, id);
  const totalCents = order.totalCents + givenBackCents;
  const unpaidCents = unpaidCentsOf(db, { id: orderId, totalCents, paidCents });
  // An invoice that was too high before is no news to whoever closed the bill.
  const hasFallen = order.totalCents < orderTotals(db, orderId).totalCents;
  const cents = unpaidCents > 0 || hasFallen ? unpaidCents : Math.min(0, totalCents - paidCents);
  if (cents === 0) return markDone(db, id);
  const rule = cents > 0 ? UNPAID_CLOSING_RULE : OVERPAID_CLOSING_RULE;
  const figures = { orderId, totalCents: order.totalCents, paidCents, givenBackCents };
  log.error('sync: ordine chiuso con un incasso diverso dal conto', figures);
  noteOutcomeFacts(db, id, { cents });
  markDoneWithNotice(db, id, `closed with ${paidCents - givenBackCents} of ${order.totalCents} cents paid`, rule);
}

function orderOf(accepted: Accepted): ServerOrder {
  const { id, displayNumber, updatedAt, totalCents } = accepted.answer;
  const isReadable = [id, displayNumber, updatedAt].every((text) => typeof text === 'string');
  if (!isReadable || typeof totalCents !== 'number') throw unreadable(accepted, 'an order');
  return accepted.answer as unknown as ServerOrder;
}

/**
 * Others may sit where guests were served and left while the cloud was out of reach, that evening or days later. Or those who
 * sat there before, and whose order this till knows, still have the table: they hadn't paid everything, or their order wasn't
 * to be cancelled.
 */
function hasLostItsTable({ db, command }: Accepted, adoption: OrderIdAdoption, there: ServerOrder): boolean {
  const { kind, orderId, variables, occurredAt } = command;
  if (kind !== 'createOrder' || (parseJson(variables) as { tableId?: unknown }).tableId == null) return false;
  if (readOrder(db, orderId!)?.status !== OPEN_ORDER_STATUS || adoption.kind === 'collision') return true;
  const [sat, sit] = [occurredAt, there.createdAt].map((at) => businessDayOf(new Date(at), houseZone()));
  return sat! < sit!;
}

/** Put into the order of those who sit there now, this one would end it with its own end, and their bill would be gone. */
function openWithoutTable({ db, command }: Accepted): 'retried' {
  const { id, orderId, variables } = command;
  const text = 'sync: il tavolo è di un altro ordine, questo va da solo';
  log.info(text, { id, orderId });
  db.transaction(() => {
    sendAnew(db, id, { ...(parseJson(variables) as object), tableId: null });
    if (losesTable(db, command)) leaveTrace(db, command, 'table_occupied', text);
  });
  return 'retried';
}

const isInCloud = (db: LocalDb, orderId: string): boolean => readOrder(db, orderId)?.serverUpdatedAt != null;

/**
 * The cloud has this order under its own name, and gives it no other: it had the command before, from a till that stood in
 * for this one and had put it into the order named here. Whose bill it is on is settled, and the two stay apart.
 */
function leaveOnOtherBill({ db, command }: Accepted, { from, to }: { from: string; to: string }): 'sent' {
  const { id, kind } = command;
  log.info('sync: comando già sul conto di un altro ordine', { kind, id, from, to });
  db.transaction(() => {
    markDone(db, id);
    applyHeldIfSettled(db, from);
  });
  return 'sent';
}

/** Two orders under one name can't be told apart by a till, and it never guesses with people's bills. */
function flagDiverged({ db, command: { kind, id } }: Accepted, { from, to }: { from: string; to: string }): 'flagged' {
  log.error('sync: il server nomina un ordine che questa cassa ha già, comando segnalato', { kind, id, from, to });
  const why =
    `order_id_diverged: the server calls this order ${to}, and this till already holds a different order under that id` +
    ` — its own ${from} cannot take the name`;
  // Those who sat at the table before may only have to be closed there, and then the order can be opened.
  const leaveToPerson = kind === 'createOrder' ? flagUnderNewId : flag;
  leaveToPerson(db, id, why, 'order_id_diverged');
  return 'flagged';
}

function confirmOrder(db: LocalDb, command: QueuedCommand, { id, displayNumber, updatedAt, totalCents }: ServerOrder) {
  // A command that comes twice, from a handheld and its mother till say, is answered with the order as it was the first time.
  const knownAt = readOrder(db, id)?.serverUpdatedAt ?? '';
  if (knownAt > updatedAt) return;
  const isKnown = db.run('UPDATE work_order SET display_number = ?, server_updated_at = ? WHERE id = ?', [
    displayNumber,
    updatedAt,
    id,
  ]);
  // Both sides can only agree on the total once the cloud has heard everything that leads to it.
  if (isKnown === 0 || hasSendable(db, id) || !hasItsDiscountLine(db, id, command)) return;
  const localCents = orderTotals(db, id).totalCents;
  if (localCents !== totalCents) {
    log.warn('sync: totali diversi da quelli del server', { orderId: id, localCents, serverCents: totalCents });
    recordDivergence(db, id, localCents, totalCents);
    return;
  }
  clearDivergence(db, id);
  if (hasUnsettledCommands(db, id)) return;
  const agreed = localOrderSnapshot(db, id, tillInstant(db));
  if (agreed) saveServerSnapshot(db, { ...agreed, updatedAt });
}

/** A discount that a later gesture has taken back here still counts in the answer to its own command. */
function hasItsDiscountLine(db: LocalDb, orderId: string, { kind, variables }: QueuedCommand): boolean {
  if (kind !== 'applyOrderDiscount') return true;
  const discount = parseJson(variables) as { id?: unknown };
  return readItems(db, orderId).some(({ id }) => id === discount.id);
}

function holdSnapshot({ db, askedAt }: Accepted, order: ServerOrder): void {
  try {
    holdAnswerSnapshot(db, toSnapshot(order, askedAt));
  } catch (error) {
    log.warn("sync: risposta non leggibile come fotografia dell'ordine", { id: order.id, error });
    return;
  }
  applyHeldIfSettled(db, order.id);
}
