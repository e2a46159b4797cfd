import { orderTotals } from '../../../src/store/orders/order-totals';
import { OPEN_ORDER_STATUS, readOrder } from '../../../src/store/orders/work-order';
import type { WorkOrderItem } from '../../../src/store/orders/work-order-item';
import { paidRuleOf } from '../../../src/store/payments/paid-lines';
import { writeActivePermissions } from '../../../src/store/permissions/active-permissions';
import { doAddOrderItem } from '../../../src/sync/gestures/lines/add-item';
import { doRemoveOrderItem } from '../../../src/sync/gestures/lines/remove-item';
import { doCreateOrder } from '../../../src/sync/gestures/order/order-life';
import type { Dice } from '../clockwork/dice';
import { approved, linesOf, type WithOrder } from '../people/at-the-till';
import { HOUSE, someDish } from '../people/menu';
import { createRefusalDesk } from '../people/settle-refusals';
import type { Waiter, WaiterFacts } from '../people/waiter';
import type { RunningApp } from '../till';
import type { Notebook, Party } from './notebook';
import { comeToPay } from './pay';

const MOST_PARTIES = 4;

/** Serves guests who share their bills, pay wherever there is no queue, come back for a coffee and change their minds. */
export function createCashier(notebook: Notebook, dice: Dice, { manager, note, complain }: WaiterFacts): Waiter {
  const settleRefusals = createRefusalDesk(note);
  let isLate = false;

  const ownOf = ({ name }: RunningApp) => notebook.parties.filter(({ home }) => home === name);
  const isOpenAt = ({ db }: RunningApp, { orderId }: Party) => readOrder(db, orderId)?.status === OPEN_ORDER_STATUS;
  const isStillHere = (party: Party) =>
    [...notebook.tills.values()].every((db) => (readOrder(db, party.orderId)?.status ?? 'open') === OPEN_ORDER_STATUS);

  function seat(app: RunningApp): void {
    const orderId = doCreateOrder(app.db, { locationId: HOUSE, tableId: null, channel: 'dine_in', people: 0 });
    const party = { orderId, home: app.name, hadCents: 0, notesCents: 0, givenBackCents: 0, isWaiting: false };
    notebook.parties.push(party);
    for (let dishes = dice.between(1, 4); dishes > 0; dishes--) order(app, party);
  }

  const at = (app: RunningApp, { orderId }: Party): WithOrder => ({
    db: app.db,
    dice,
    checkout: app.checkout,
    tables: [],
    manager,
    order: readOrder(app.db, orderId)!,
  });

  function order(app: RunningApp, party: Party): void {
    const dish = { ...someDish(at(app, party)), orderId: party.orderId, quantity: dice.between(1, 3) };
    doAddOrderItem(app.db, dish);
    party.hadCents = orderTotals(app.db, party.orderId).totalCents;
  }

  function sendBack(app: RunningApp, party: Party): void {
    const isUnpaid = (line: WorkOrderItem) =>
      paidRuleOf(app.db, line) === null &&
      notebook.areTheirs(party, [{ orderItemId: line.id, quantity: line.quantity }]);
    const unpaid = linesOf(at(app, party)).filter((line) => line.parentId === null && isUnpaid(line));
    if (unpaid.length === 0) return;
    const { id: itemId } = dice.oneOf(unpaid);
    approved(at(app, party), () => doRemoveOrderItem(app.db, { orderId: party.orderId, itemId }));
    party.hadCents = orderTotals(app.db, party.orderId).totalCents;
  }

  function serve(app: RunningApp): void {
    const isHome = ownOf(app).filter((party) => isStillHere(party) && isOpenAt(app, party));
    if (isHome.length === 0 || (isHome.length < MOST_PARTIES && dice.falls(0.2))) return seat(app);
    const party = dice.oneOf(isHome);
    // What is under way at another till would be refused if the bill changed below it.
    if (!notebook.isHeardOf(party, app.name) || notebook.isInDoubt(party)) return;
    if (dice.falls(0.7)) order(app, party);
    else sendBack(app, party);
  }

  function takeMoney(app: RunningApp): void {
    const open = notebook.parties.filter((party) => isOpenAt(app, party) && !notebook.isInDoubt(party));
    if (open.length === 0) return;
    const party = dice.oneOf(open);
    // At another till than their own the guests pay what has arrived there.
    if (party.home !== app.name && !notebook.isHeardOf(party, app.name)) return;
    const paid = comeToPay({ app, party, notebook, dice }, isLate ? 'cash' : undefined);
    if (paid) note('takes money', party);
  }

  return {
    onLateChange() {},
    goHome() {},

    act(app): void {
      isLate = false;
      if (!notebook.tills.has(app.name)) {
        notebook.tills.set(app.name, app.db);
        writeActivePermissions(app.db, HOUSE, ['payment.write', 'loyalty.till', 'order.write'], '');
      }
      (dice.falls(0.6) ? serve : takeMoney)(app);
      app.engine.kick();
    },

    attend(app): void {
      settleRefusals(app, ({ kind, lastError }) => complain(`${kind} was refused: ${lastError}`));
      // Nobody has come for a while: the house is closed, and who still sits there pays and goes.
      if (isLate) takeMoney(app);
      isLate = true;
      app.engine.kick();
    },
  };
}
