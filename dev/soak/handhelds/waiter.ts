import { readOpenOrders, readOrder, type WorkOrder } from '../../../src/store/orders/work-order';
import { doAddOrderItem } from '../../../src/sync/gestures/lines/add-item';
import { PriceChangeRefusedError } from '../../../src/sync/gestures/prices/update-price';
import { RefusedGestureError } from '../../../src/sync/gestures/refused-gesture';
import { currentLinkState } from '../../../src/sync/link-state';
import { hasUnsettledCommands } from '../../../src/sync/outbox/queue/outbox-queries';
import type { Dice } from '../clockwork/dice';
import type { AtTheTill } from '../people/at-the-till';
import { doSomething, seatGuests } from '../people/deeds';
import { dishOfTheDay, HOUSE } from '../people/menu';
import { createRefusalDesk } from '../people/settle-refusals';
import { whatOneSees } from '../people/what-one-sees';
import type { HandheldApp } from './handheld';

interface WaiterFacts {
  tables: readonly string[];
  manager: string;
  /** Nobody else touches their orders, so nothing may change by itself. */
  worksAlone: boolean;
  /** Everybody has read what everybody did to the order. */
  isAgreed(orderId: string): boolean;
  /** Of a dish that nobody else orders, so that the kitchen's sheets tell what became of it. */
  nextDishName(): string;
  /** The guests go to the till. */
  askForBill(orderId: string): void;
  note(what: string, ...facts: unknown[]): void;
  complain(problem: string): void;
}

const MOST_ORDERS = 5;

const isRefusal = (error: unknown) =>
  error instanceof PriceChangeRefusedError || (error instanceof RefusedGestureError && error.rule !== 'order_not_open');

/** Takes orders at the tables. Money is taken at the till. */
export function createWaiter(dice: Dice, facts: WaiterFacts) {
  const { tables, manager, worksAlone, note, complain } = facts;
  /** Their orders as they were settled, since when nobody has touched them. */
  const settled = new Map<string, string>();
  const billed = new Set<string>();

  /** Those who pay at the till are hers. */
  const ordersAtTables = ({ db }: HandheldApp): WorkOrder[] =>
    readOpenOrders(db, HOUSE).filter(({ id, tableId }) => tables.includes(tableId!) && !billed.has(id));

  function lookAgain(app: HandheldApp): void {
    for (const { id } of ordersAtTables(app)) {
      const seen = whatOneSees(app.db, id).join('\n       ');
      const before = settled.get(id) ?? seen;
      if (before !== seen) complain(`${id} changed by itself\n  from ${before}\n  to   ${seen}`);
      if (facts.isAgreed(id)) settled.set(id, seen);
      else settled.delete(id);
    }
  }

  function serve({ db }: HandheldApp, at: AtTheTill, order: WorkOrder): string {
    if (dice.falls(0.3)) {
      const name = facts.nextDishName();
      doAddOrderItem(db, { ...dishOfTheDay({ ...at, order }, name), orderId: order.id, quantity: dice.between(1, 3) });
      return `orders ${name}`;
    }
    return doSomething({ ...at, order }, (deed) => deed !== 'takeMoney' && deed !== 'seeOff');
  }

  function work(app: HandheldApp): void {
    const { db } = app;
    const orders = ordersAtTables(app);
    const isNew = orders.length === 0 || (orders.length < MOST_ORDERS && dice.falls(0.1));
    const at: AtTheTill = { db, dice, tables, manager, checkout: noMoney };
    const order = isNew ? null : dice.oneOf(orders);
    if (order && dice.falls(0.05) && !hasUnsettledCommands(db, order.id)) return askForBill(order.id);
    if (order) settled.delete(order.id);
    const orderId = order?.id ?? seatGuests(at);
    const deed = order ? serve(app, at, order) : 'seatGuests';
    note(deed, orderId, currentLinkState(), whatOneSees(db, orderId)[0]);
    // Who finds no table doesn't stay.
    if (!order && readOrder(db, orderId)!.tableId === null) askForBill(orderId);
  }

  function askForBill(orderId: string): void {
    note('asks for the bill', orderId);
    billed.add(orderId);
    facts.askForBill(orderId);
  }

  return {
    act(app: HandheldApp): void {
      if (worksAlone) lookAgain(app);
      try {
        work(app);
      } catch (error) {
        if (!isRefusal(error)) throw error;
      }
      app.engine.kick();
    },

    attend: createRefusalDesk(note),
  };
}

function noMoney(): never {
  throw new Error('Nobody pays at a handheld');
}
