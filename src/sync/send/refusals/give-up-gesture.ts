import { OrderStatus } from '../../../api/schema-enums';
import { parseJson } from '../../../domain/json';
import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import { discardCommandsWith, discardFlagged, giveUp, letNewDishesPass } from '../../outbox/queue/command-moves';
import { doneInLane, queuedInLane } from '../../outbox/queue/outbox-queries';
import type { QueuedCommand } from '../../outbox/queue/queued-command';
import { setLocalOrderStatus } from '../discards/set-local-order-status';
import type { SendOutcome } from '../send-outcome';
import { closeOrderClosedElsewhere, tellGivenBack } from './closed-elsewhere';
import { flagged, flagTextOf, retried, type Refusal } from './refusal';

type GivingUp = (refusal: Refusal, rule: string) => SendOutcome;

/** The screens tell of it for a while, and nobody has to decide anything. */
const quietly =
  (text: string, as?: string): GivingUp =>
  (refusal, rule) =>
    flagged(refusal, as ?? rule, text, () => discardFlagged(refusal.db, refusal.command.id));

const andTell: GivingUp = (refusal, rule) => {
  const { db, command } = refusal;
  const { kind, id, orderId } = command;
  log.error('sync: comando rifiutato da una regola, lasciato e raccontato', { kind, id, orderId, rule });
  giveUp(db, id, rule, flagTextOf(rule, refusal));
  return 'flagged';
};

const endOrder: GivingUp = (refusal, rule) => {
  const { db, command, error } = refusal;
  const { id, kind, orderId } = command;
  if (orderId === null) return andTell(refusal, rule);
  const status = error.extensions?.currentStatus === 'canceled' ? OrderStatus.Canceled : OrderStatus.Closed;
  db.transaction(() => closeOrderClosedElsewhere(db, orderId, flagTextOf(rule, refusal), status));
  log.warn('sync: ordine chiuso altrove, chiuso anche qui', { id, kind, orderId });
  return 'flagged';
};

/** Somebody had paid on it: it comes back with what is missing, and whoever sits at its table now has an order of their own. */
const bringOrderBack: GivingUp = (refusal, rule) => {
  const { db, command } = refusal;
  return db.transaction(() => {
    if (command.orderId !== null) setLocalOrderStatus(db, command.orderId, OrderStatus.Open);
    return andTell(refusal, rule);
  });
};

const stayPut = quietly(
  'sync: tavolo occupato nel frattempo, spostamento scartato — la corsia riparte',
  'table_occupied',
);

/** Guests of the counter are counted as they sit down, and pay no cover while they stay there. */
const tableTaken: GivingUp = (refusal, rule) => {
  const { db, command } = refusal;
  return db.transaction(() => {
    const next = queuedInLane(db, command.orderId!).find(({ seq }) => seq > command.seq);
    if (next?.kind === 'setOrderPeople' && isFromCounter(db, command)) {
      discardCommandsWith(db, [next.id], `with moveOrderToTable ${command.id}`);
    }
    return stayPut(refusal, rule);
  });
};

function isFromCounter(db: LocalDb, { orderId }: QueuedCommand): boolean {
  const seated = doneInLane(db, orderId!).findLast(({ kind }) => kind === 'createOrder' || kind === 'moveOrderToTable');
  return seated !== undefined && (parseJson(seated.variables) as { tableId?: unknown }).tableId === null;
}

const closedAlready = quietly('sync: ordine già finito altrove, chiusura scartata');

/** Where there is more to it than the gesture itself. */
const GIVE_UP: Partial<Record<string, GivingUp>> = {
  'moveOrderToTable table_occupied': tableTaken,
  'moveOrderToTable table_not_orderable': tableTaken,
  // Of two tills that see a bill paid in full, both close the order. Given up, the later one has the order read again.
  'closeOrder order_reconcile_conflict': (refusal, rule) =>
    refusal.db.transaction(() =>
      tellGivenBack(refusal.db, refusal.command.id, flagTextOf(rule, refusal))
        ? 'flagged'
        : closedAlready(refusal, rule),
    ),
  'cancelOrder order_reconcile_conflict': endOrder,
  'cancelOrder order_already_paid': bringOrderBack,
  'discardOrder order_already_paid': bringOrderBack,
};

/** The dishes that the discount needs may come right behind. */
const afterNewDishes: GivingUp = (refusal, rule) => {
  const { db, command } = refusal;
  if (command.attempts > 0 || !letNewDishesPass(db, command)) return andTell(refusal, rule);
  return retried(refusal, 'sync: lo sconto resterebbe scoperto, prima partono i piatti nuovi');
};

const ANY_KIND: Partial<Record<string, GivingUp>> = {
  order_not_open: endOrder,
  item_change_orphans_discount: afterNewDishes,
};

export const giveUpGesture: GivingUp = (refusal, rule) =>
  (GIVE_UP[`${refusal.command.kind} ${rule}`] ?? ANY_KIND[rule] ?? andTell)(refusal, rule);
