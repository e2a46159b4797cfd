import { isPaidInHand } from '../../../src/checkout/money-in-hand';
import { readOpenOrders, type WorkOrder } from '../../../src/store/orders/work-order';
import { PriceChangeRefusedError } from '../../../src/sync/gestures/prices/update-price';
import { RefusedGestureError } from '../../../src/sync/gestures/refused-gesture';
import { readCommand } from '../../../src/sync/outbox/queue/outbox-queries';
import type { Dice } from '../clockwork/dice';
import type { RunningApp } from '../till';
import { doSomething, seatGuests } from './deeds';
import { HOUSE } from './menu';
import { takeCall } from './phone';
import { createRefusalDesk } from './settle-refusals';
import { whatOneSees } from './what-one-sees';

export interface WaiterFacts {
  tables: readonly string[];
  manager: string | null;
  /** Nobody else touches their orders, so nothing may change by itself. */
  worksAlone: boolean;
  note(what: string, ...facts: unknown[]): void;
  complain(problem: string): void;
}

const MOST_ORDERS = 6;

/** What the till says to whoever asks for something that can't be. */
const isRefusal = (error: unknown) =>
  error instanceof PriceChangeRefusedError || (error instanceof RefusedGestureError && error.rule !== 'order_not_open');

const TOO_LATE: readonly (string | null)[] = ['order_not_open', 'charged_amount_exceeds_residual'];

/** Customers are everybody's, and a new hub prints a receipt once more when the one before tells too late that it is out. */
const NOBODYS_ORDER: readonly (string | null)[] = ['vat_number_invalid', 'receipt_fiscal_numbers_conflict'];

export function createWaiter(dice: Dice, { tables, manager, worksAlone, note, complain }: WaiterFacts) {
  /** Their orders as they left them; null for one at which they were interrupted. */
  const left = new Map<string, string[] | null>();
  const settleRefusals = createRefusalDesk(note);

  function lookAgain({ db }: RunningApp): void {
    for (const [orderId, before] of left) {
      const now = whatOneSees(db, orderId);
      left.set(orderId, now);
      if (before === null || now.join('\n') === before.join('\n')) continue;
      complain(`${orderId} changed by itself\n  from ${before.join('\n       ')}\n  to   ${now.join('\n       ')}`);
    }
  }

  const onLateChange = (orderId: string) => void (left.has(orderId) && left.set(orderId, null));

  const isTheirs = ({ id, tableId }: WorkOrder) => left.has(id) || tables.includes(tableId!);

  function work({ db, checkout }: RunningApp): void {
    const helpsOut = !worksAlone && dice.falls(0.1);
    // Until the disk takes a payment, its checkout covers the order.
    const isCovered = ({ id }: WorkOrder) => isPaidInHand(db, id, {});
    const orders = readOpenOrders(db, HOUSE).filter((order) => (helpsOut || isTheirs(order)) && !isCovered(order));
    const at = { db, dice, checkout, tables, manager, onLateChange };
    const isNew = orders.length === 0 || (orders.length < MOST_ORDERS && dice.falls(0.1));
    const order = isNew ? null : dice.oneOf(orders);
    if (order) left.set(order.id, null);
    const orderId = order?.id ?? (dice.falls(0.2) ? takeCall(at) : seatGuests(at));
    const deed = order ? doSomething({ ...at, order }) : 'seatGuests';
    const seen = whatOneSees(db, orderId);
    note(deed, orderId, seen[0]);
    left.set(orderId, seen);
  }

  return {
    onLateChange,

    /** What is settled by then is nobody's business tomorrow. */
    goHome({ db }: Pick<RunningApp, 'db'>): void {
      const open = new Set(readOpenOrders(db, HOUSE).map(({ id }) => id));
      for (const orderId of left.keys()) if (!open.has(orderId)) left.delete(orderId);
    },

    act(app: RunningApp): void {
      if (worksAlone) lookAgain(app);
      try {
        work(app);
      } catch (error) {
        if (!isRefusal(error)) throw error;
      }
      app.engine.kick();
    },

    attend: ({ db, engine, stack }: RunningApp): void =>
      settleRefusals({ db, engine, receipts: stack.receipts }, ({ id, kind, orderId, rule, variables, lastError }) => {
        // What is decided about it shows on the order.
        onLateChange(orderId);
        // Whoever serves with a handheld of this till has orders of their own.
        const isFromHandheld = readCommand(db, id)!.actorUserId !== null;
        // Nobody waited for it any more, the guests paid in another way or sent a dish back, and then the terminal took the
        // card after all.
        const isLateCard = TOO_LATE.includes(rule) && variables.includes('"method":"card"');
        if (worksAlone && !isFromHandheld && !isLateCard && !NOBODYS_ORDER.includes(rule))
          complain(`${kind} was refused, though nobody else was at the order: ${lastError}`);
      }),
  };
}

export type Waiter = ReturnType<typeof createWaiter>;
