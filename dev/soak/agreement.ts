import { PosOrderDocument, type ServerModifier, type ServerOrder } from '../../src/api/operations/orders';
import type { LocalDb } from '../../src/store/local-db';
import { orderTotals } from '../../src/store/orders/order-totals';
import { readOrder } from '../../src/store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../src/store/orders/work-order-item';
import { collectedCentsOf } from '../../src/store/payments/collected-money';
import { askAs } from '../cloud/ask-as';
import type { Cloud } from '../cloud/cloud';
import type { FlaggedCommand } from '../../src/sync/outbox/queue/outbox-queries';
import { HOUSE } from './people/menu';

export interface SettledTill {
  name: string;
  db: LocalDb;
  /** What its people were told that the cloud didn't take. */
  told: readonly FlaggedCommand[];
}

/** What doesn't fit together when all work is done and everything has been sent. */
export function disagreements(cloud: Cloud, tills: readonly SettledTill[]): string[] {
  const ask = askAs(cloud, 'marta');
  const orderInCloud = (id: string) => ask(PosOrderDocument, { locationId: HOUSE, id }).data!.order;
  const open = [...cloud.state.orders].filter(({ status }) => status === 'open').map(({ id }) => id);
  return tills.flatMap((till) => {
    const { name, db } = till;
    const held = db.all<{ id: string }>('SELECT id FROM work_order').map(({ id }) => id);
    return [
      ...[...new Set([...held, ...open])].flatMap((id) =>
        differences(tellFromTill(db, id), tellFromCloud(orderInCloud(id))),
      ),
      ...unsettled(db),
      ...lostDeeds(cloud, till),
      ...lostMoney(cloud, till),
    ].map((problem) => `${name}: ${problem}`);
  });
}

type Told = Record<string, string>;

function tellFromTill(db: LocalDb, id: string): Told {
  const order = readOrder(db, id);
  if (!order) return { [id]: 'unknown' };
  const { status, tableId, note, people, displayNumber } = order;
  const cents = `${orderTotals(db, id).totalCents} due, ${collectedCentsOf(db, id)} paid`;
  return {
    [id]: textOf([displayNumber, status, tableId, note, people, cents]),
    ...linesOf(readItems(db, id).map(fromTill)),
  };
}

function tellFromCloud(order: ServerOrder | null): Told {
  if (!order) return {};
  const { id, status, tableId, note, displayNumber, totalCents, paidCents } = order;
  const lines = order.items.flatMap((dish) => [dish, ...dish.modifiers]);
  const covers = lines.filter((line) => line.type === 'cover' && line.status !== 'deleted');
  const people = covers.reduce((sum, { quantity }) => sum + quantity, 0);
  const cents = `${totalCents} due, ${paidCents} paid`;
  return { [id]: textOf([displayNumber, status, tableId, note, people, cents]), ...linesOf(lines.map(fromCloud)) };
}

type Line = Pick<
  WorkOrderItem,
  'coursePrintedAt' | 'id' | 'name' | 'note' | 'parentId' | 'quantity' | 'status' | 'type'
> & {
  cents: number;
  vat: number;
  place: number;
};

const fromTill = ({
  unitPriceCents: cents,
  vatRateBasisPoints: vat,
  sortIndex: place,
  ...line
}: WorkOrderItem): Line => ({
  ...line,
  cents,
  vat,
  place,
});

const fromCloud = (line: ServerModifier): Line => ({
  ...line,
  parentId: line.parentOrderItemId,
  cents: line.unitPriceCents,
  vat: line.vatRate * 100,
  place: line.sortOrder,
});

const linesOf = (lines: readonly Line[]): Told =>
  Object.fromEntries(
    lines.map(({ id, parentId, type, status, quantity, name, cents, vat, place, note, coursePrintedAt }) => [
      id,
      textOf([parentId, type, status, quantity, name, cents, vat, place, note, coursePrintedAt]),
    ]),
  );

const textOf = (facts: readonly unknown[]) => facts.map((fact) => String(fact ?? '-')).join(' | ');

const differences = (till: Told, cloud: Told): string[] =>
  Object.keys({ ...till, ...cloud })
    .filter((id) => till[id] !== cloud[id])
    .map((id) => `${id}\n    till:  ${till[id]}\n    cloud: ${cloud[id]}`);

interface OutboxRow {
  id: string;
  kind: string;
  lane: string;
  state: string;
  rule: string | null;
  lastError: string | null;
}

const commandsOf = (db: LocalDb) =>
  db.all<OutboxRow>(
    'SELECT id, kind, order_id AS lane, state, rule, last_error AS lastError FROM outbox_command ORDER BY seq',
  );

const unsettled = (db: LocalDb): string[] =>
  commandsOf(db)
    .filter(({ state }) => state !== 'done' && state !== 'discarded')
    .map((command) => `is still to be sent: ${JSON.stringify(command)}`);

/** What was done and neither reached the cloud nor was anybody told of. */
function lostDeeds(cloud: Cloud, { db, told }: SettledTill): string[] {
  const known = new Set(told.map(({ id }) => id));
  return commandsOf(db)
    .filter(
      ({ id, state, rule }) =>
        !cloud.state.answeredCommands.get(id) && !(state === 'discarded' && (rule || known.has(id))),
    )
    .map((command) => `never reached the cloud: ${JSON.stringify(command)}`);
}

function lostMoney(cloud: Cloud, { db, told }: SettledTill): string[] {
  const payments = db.all<{ id: string; orderId: string; amountCents: number }>(
    'SELECT id, order_id AS orderId, amount_cents AS amountCents FROM local_payment',
  );
  const given = new Set(told.flatMap(({ kind, id }) => (kind === 'recordPayment' ? [id] : [])));
  const refused = commandsOf(db).filter(({ id, state }) => state === 'discarded' && given.has(id)).length;
  const wrong = payments.filter(({ id, orderId, amountCents }) => {
    const recorded = cloud.state.payments.where('idempotencyKey', id);
    return recorded.length !== 1 || recorded[0]!.orderId !== orderId || recorded[0]!.amountCents !== amountCents;
  });
  return wrong.length === refused
    ? []
    : wrong.map((payment) => `the cloud has it otherwise: ${JSON.stringify(payment)}`);
}
