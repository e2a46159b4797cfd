import { beforeEach, expect, it, vi } from 'vitest';
import { PosJoinTablesDocument } from '../../api/operations/orders/floor';
import { CreateOrderDocument } from '../../api/operations/orders/orders';
import { log } from '../../platform/log';
import { newId } from '../../platform/random/new-id';
import { readOrder } from '../../store/orders/work-order';
import { doMoveOrderFromCounter, doMoveOrderToTable } from '../gestures/order/table-and-covers';
import { sendAll } from './send-passes';
import { openTillWithCloud, type TillWithCloud } from './till-fixture';

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
});

const joinTables = async ({ sender }: TillWithCloud): Promise<string> => {
  const input = { locationId: 'porto', childIds: ['porto-tavolo-4', 'porto-tavolo-5'], name: '4+5' };
  return (await sender.execute(PosJoinTablesDocument, { input })).joinTables.id;
};

const sendEverything = async ({ db, sender }: TillWithCloud) => {
  for (let pass = 0; pass < 6; pass++) await sendAll(sender, db);
};

it.each([
  ['stays without a table', false],
  ['sits where it was moved', true],
])('sends the order of a table that was joined meanwhile, which %s', async (_what, isMoved) => {
  const till = openTillWithCloud();
  const { db, open, add, serverOrder } = till;
  const joined = await joinTables(till);
  const orderId = open('porto-tavolo-4');
  add(orderId);
  if (isMoved) doMoveOrderToTable(db, { orderId, tableId: joined });
  await sendEverything(till);
  // A mother till takes no order that says nothing of a table.
  expect(till.calls.findLast(({ operation }) => operation === 'CreateOrder')!.input).toHaveProperty('tableId', null);
  const tableId = isMoved ? joined : null;
  expect(serverOrder(orderId)).toMatchObject({ tableId, items: [{ name: 'Margherita' }] });
  expect(readOrder(db, orderId)).toMatchObject({ tableId });
});

it('leaves an order where it sits when the table that it was moved to is gone', async () => {
  const till = openTillWithCloud();
  const { db, open, add, serverOrder } = till;
  const orderId = open('porto-tavolo-1');
  await sendEverything(till);
  await joinTables(till);
  doMoveOrderToTable(db, { orderId, tableId: 'porto-tavolo-4' });
  add(orderId);
  await sendEverything(till);
  expect(serverOrder(orderId)).toMatchObject({ tableId: 'porto-tavolo-1', items: [{ name: 'Margherita' }] });
  expect(readOrder(db, orderId)).toMatchObject({ tableId: 'porto-tavolo-1' });
});

it('leaves guests of the counter without covers when others sat down at their table first', async () => {
  const till = openTillWithCloud();
  const orderId = till.open();
  till.add(orderId);
  await sendEverything(till);
  const input = { id: newId(), locationId: 'porto', tableId: 'porto-tavolo-4', channel: 'dine_in', people: 2 };
  await till.sender.execute(CreateOrderDocument, { input } as never);
  const cover = { productId: 'coperto', name: 'Coperto', unitPriceCents: 250, vatRatePercent: 10 };
  doMoveOrderFromCounter(till.db, { orderId, tableId: 'porto-tavolo-4', people: 3, cover });
  await sendEverything(till);
  expect(till.serverOrder(orderId)).toMatchObject({ tableId: null, totalCents: 750 });
});
