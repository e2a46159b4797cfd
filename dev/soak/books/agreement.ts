import { PosOrderDocument, type ServerModifier, type ServerOrder } from '../../../src/api/operations/orders/orders';
import type { LocalDb } from '../../../src/store/local-db';
import { orderTotals } from '../../../src/store/orders/order-totals';
import { readOrder } from '../../../src/store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../../src/store/orders/work-order-item';
import { collectedCentsOf } from '../../../src/store/payments/collected-money';
import { OVERPAID_CLOSING_RULE, UNPAID_CLOSING_RULE } from '../../../src/sync/outbox/queue/command-state';
import { askAs } from '../../cloud/ask-as';
import type { Cloud } from '../../cloud/cloud';
import { HOUSE } from '../people/menu';
import { givenBackFor } from './given-back';

/** What a till and the cloud tell differently when all is over, and what neither reached the cloud nor was given up. */
export function disagreements(cloud: Cloud, db: LocalDb): string[] {
  const commands = commandsOf(db);
  return [...differentOrders(cloud, db, commands), ...lostDeeds(cloud, commands), ...lostMoney(cloud, db, commands)];
}

interface Command {
  id: string;
  kind: string;
  lane: string;
  state: string;
  rule: string | null;
  lastError: string | null;
  payment: string | null;
  /** What the command makes or changes: an order, a line. */
  about: string | null;
}

const commandsOf = (db: LocalDb): Command[] =>
  db.all(
    `SELECT id, kind, order_id AS lane, state, rule, last_error AS lastError,
        variables ->> '$.idempotencyKey' AS payment,
        variables ->> '$.id' AS about
      FROM outbox_command ORDER BY seq`,
  );

/**
 * The bills that were closed `since` then with something still due, or with more on them than the guests have paid and kept.
 * A dish can reach the cloud between a till's last look at the bill and its closing: then the till has to tell how much.
 */
export const unpaidBills = (cloud: Cloud, tills: readonly LocalDb[], since: number): string[] =>
  [...cloud.state.orders]
    .filter(({ status, updatedAt }) => status === 'closed' && Date.parse(updatedAt) >= since)
    .map(({ id }) => askAs(cloud, 'marta')(PosOrderDocument, { locationId: HOUSE, id }).data!.order!)
    .flatMap(({ id, totalCents, paidCents }) => {
      const keptCents = paidCents - givenBackFor(id);
      const dueCents = totalCents - keptCents - (keptCents < totalCents ? invoicedLater(cloud, id) : 0);
      const toldCents = toldDifferences(tills, id);
      return dueCents === toldCents.reduce((sum, cents) => sum + cents, 0)
        ? []
        : `${id} was closed with ${keptCents} of ${totalCents} cents paid, and told of ${toldCents.join(', ') || 'nothing'}`;
    });

const invoicedLater = (cloud: Cloud, orderId: string): number =>
  cloud.state.payments
    .where('orderId', orderId)
    .filter(({ method, status }) => method === 'fatturaASeguire' && status === 'deferred')
    .reduce((sum, { amountCents }) => sum + amountCents, 0);

/** What the tills say that is still due on a bill that is closed, or to be given back. */
const toldDifferences = (tills: readonly LocalDb[], orderId: string): number[] =>
  tills.flatMap((db) =>
    db
      .all<{ cents: number }>(
        `SELECT facts ->> '$.cents' AS cents FROM outbox_command
          WHERE order_id = ? AND rule IN (?, ?) AND (state = 'done' OR facts ->> '$.givenBackCents' > 0)`,
        [orderId, UNPAID_CLOSING_RULE, OVERPAID_CLOSING_RULE],
      )
      .map(({ cents }) => cents),
  );

/** Somebody was told why it will never happen. */
const isGivenUp = ({ state, lastError }: Command) => state === 'discarded' && lastError !== null;

/** Nobody has to be told when the cloud finds a line gone already, or a course without dishes. */
const MAY_COME_TO_NOTHING = ['removeOrderItem', 'sendOrderCourse'];

const ADDS_LINE = ['addOrderItem', 'addFreeOrderItem', 'addOrderCourse'];

const lostDeeds = (cloud: Cloud, commands: readonly Command[]): string[] =>
  commands
    .filter((command) => !isGivenUp(command))
    .filter(({ id, kind, about, state }) => {
      const { answeredCommands, orders, orderLines } = cloud.state;
      // A handheld may have made it in the place of its mother till, and in another form.
      const isMade =
        (kind === 'createOrder' && orders.get(about!) !== undefined) ||
        (ADDS_LINE.includes(kind) && orderLines.get(about!) !== undefined);
      const isDone = answeredCommands.get(id) !== undefined || MAY_COME_TO_NOTHING.includes(kind) || isMade;
      return state !== 'done' || !isDone;
    })
    .map((command) => `never reached the cloud: ${JSON.stringify(command)}`);

function lostMoney(cloud: Cloud, db: LocalDb, commands: readonly Command[]): string[] {
  const givenUp = new Set(commands.filter(isGivenUp).map(({ payment }) => payment));
  return db
    .all<{ id: string; orderId: string; amountCents: number }>(
      'SELECT id, order_id AS orderId, amount_cents AS amountCents FROM local_payment',
    )
    .filter(({ id, ...taken }) => {
      // What the cloud itself took off a gift card has its own name there.
      const { payments } = cloud.state;
      const recorded = [...payments.where('idempotencyKey', id), ...payments.where('id', id)].filter(isFirst);
      if (givenUp.has(id)) return recorded.length > 0;
      const [payment] = recorded;
      return recorded.length !== 1 || payment!.orderId !== taken.orderId || payment!.amountCents !== taken.amountCents;
    })
    .map((payment) => `is not in the cloud once and alike: ${JSON.stringify(payment)}`);
}

const isFirst = <Item>(item: Item, place: number, items: readonly Item[]) => items.indexOf(item) === place;

function differentOrders(cloud: Cloud, db: LocalDb, commands: readonly Command[]): string[] {
  const ask = askAs(cloud, 'marta');
  const inCloud = (id: string) => ask(PosOrderDocument, { locationId: HOUSE, id }).data!.order;
  const open = [...cloud.state.orders].filter(({ status }) => status === 'open').map(({ id }) => id);
  const openings = commands.filter(({ kind }) => kind === 'createOrder');
  const opened = new Set(openings.filter(({ state }) => state === 'done').map(({ lane }) => lane));
  const neverOpened = new Set(openings.filter(isGivenUp).flatMap(({ lane }) => (opened.has(lane) ? [] : lane)));
  const held = db.all<{ id: string }>('SELECT id FROM work_order').map(({ id }) => id);
  return [...new Set([...held, ...open])]
    .filter((id) => !neverOpened.has(id))
    .flatMap((id) => differences(tellFromTill(db, id), tellFromCloud(inCloud(id))));
}

/** What is told of an order and of each of its lines, by their ids. */
type Told = Record<string, string>;

const differences = (till: Told, cloud: Told): string[] =>
  Object.keys({ ...till, ...cloud })
    .filter((id) => till[id] !== cloud[id])
    .map((id) => `${id} differs\n    till:  ${till[id]}\n    cloud: ${cloud[id]}`);

const tell = (...facts: unknown[]) => facts.map((fact) => String(fact ?? '-')).join(' | ');

function tellFromTill(db: LocalDb, id: string): Told {
  const order = readOrder(db, id);
  if (!order) return {};
  const { displayNumber, status, tableId, note, people, customerId, deliveryZoneId } = order;
  const about = tell(
    displayNumber,
    status,
    tableId,
    note,
    people,
    customerId,
    deliveryZoneId,
    orderTotals(db, id).totalCents,
    collectedCentsOf(db, id),
  );
  return { [id]: about, ...Object.fromEntries(readItems(db, id).map(lineFromTill)) };
}

function tellFromCloud(order: ServerOrder | null): Told {
  if (!order) return {};
  const { id, displayNumber, status, tableId, note, customerId, deliveryZoneId, items, totalCents, paidCents } = order;
  const lines = items.flatMap((dish) => [dish, ...dish.modifiers]);
  const covers = lines.filter((line) => line.type === 'cover' && line.status !== 'deleted');
  const people = covers.reduce((sum, { quantity }) => sum + quantity, 0);
  const about = tell(displayNumber, status, tableId, note, people, customerId, deliveryZoneId, totalCents, paidCents);
  return { [id]: about, ...Object.fromEntries(lines.map(lineFromCloud)) };
}

const lineFromTill = (line: WorkOrderItem) => [
  line.id,
  tell(line.parentId, ...sharedFacts(line), line.vatRateBasisPoints / 100, line.sortIndex),
];

const lineFromCloud = (line: ServerModifier) => [
  line.id,
  tell(line.parentOrderItemId, ...sharedFacts(line), line.vatRate, line.sortOrder),
];

const sharedFacts = (line: WorkOrderItem | ServerModifier) => [
  line.type,
  line.status,
  line.quantity,
  line.name,
  line.unitPriceCents,
  line.note,
  line.coursePrintedAt,
];
