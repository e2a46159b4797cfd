import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readOrder } from '../../../store/orders/work-order';
import { readItems } from '../../../store/orders/work-order-item';
import { nextSendable } from '../../outbox/queue/next-sendable';
import { forwarded, queuedGestures, queuedKinds } from '../gesture-fixtures';
import { doCancelOrder, doCloseOrder, doCreateOrder, doDiscardOrder, type NewOrderRequest } from './order-life';

const COVER = { productId: 'coperto', name: 'Coperto', unitPriceCents: 250, vatRatePercent: 10 };
const AT_TABLE: NewOrderRequest = { locationId: 'trattoria', tableId: 'table-4', channel: 'dine_in', people: 3 };

let db: LocalDb;
beforeEach(() => void (db = newTillDb()));

it('opens an order with a cover for each guest', () => {
  const id = doCreateOrder(db, { ...AT_TABLE, terminalId: 'till-1', cover: COVER });
  expect(readOrder(db, id)).toMatchObject({ status: 'open', tableId: 'table-4', people: 3, serverUpdatedAt: null });
  expect(readItems(db, id)).toMatchObject([
    { type: 'cover', status: 'new', name: 'Coperto', unitPriceCents: 250, quantity: 3, vatRateBasisPoints: 1000 },
  ]);
  expect(queuedGestures(db, id)).toEqual([{ kind: 'createOrder', id, ...AT_TABLE, terminalId: 'till-1' }]);
});

it.each([{ people: 0, cover: COVER }, { people: 3 }])('writes no cover line for %o', (covers) => {
  expect(readItems(db, doCreateOrder(db, { ...AT_TABLE, ...covers }))).toEqual([]);
});

it('holds a new order back until the cloud knows that its table is free', () => {
  const before = doCreateOrder(db, AT_TABLE);
  doCloseOrder(db, before);
  doCreateOrder(db, AT_TABLE);
  const atCounter = doCreateOrder(db, { ...AT_TABLE, tableId: null });
  expect(nextSendable(db).map((command) => command.orderId)).toEqual([before, atCounter]);
});

it("opens a handheld's order under the id that it has there", () => {
  const variables = { id: 'from-handheld', people: 3 };
  expect(doCreateOrder(db, { ...AT_TABLE, cover: COVER }, forwarded(variables))).toBe('from-handheld');
  expect(queuedGestures(db, 'from-handheld')).toEqual([{ kind: 'createOrder', ...variables }]);
  expect(() => doCreateOrder(db, AT_TABLE, forwarded({ id: 7 }))).toThrow(
    'Forwarded command handheld-command has no entity id',
  );
});

it.each([
  { end: doCancelOrder, status: 'canceled', kind: 'cancelOrder', reconciles: true },
  { end: doCloseOrder, status: 'closed', kind: 'closeOrder', reconciles: true },
  { end: doDiscardOrder, status: 'discarded', kind: 'discardOrder', reconciles: false },
])('ends an order once, as $status', ({ end, status, kind, reconciles }) => {
  addOrder(db, 'order', { customerName: 'Rossi' });
  end(db, 'order');
  const { localUpdatedAt: occurredAt, ...order } = readOrder(db, 'order')!;
  expect(order).toMatchObject({ status, customerName: 'Rossi' });
  expect(queuedGestures(db, 'order')).toEqual([
    { kind, orderId: 'order', locationId: 'trattoria', ...(reconciles && { reconcile: { occurredAt } }) },
  ]);
  expect(() => end(db, 'order')).toThrow(`Order order is ${status}, not open: the till cannot act on it`);
  expect(queuedKinds(db, 'order')).toEqual([kind]);
});

it('refuses an order that the till does not hold', () => {
  expect(() => doCancelOrder(db, 'gone')).toThrow(
    'No local order gone: the till cannot act on an order it does not hold',
  );
});

it.each([doCancelOrder, doDiscardOrder])('ends no order while a card may be charged for it', (end) => {
  addOrder(db, 'order');
  const charge = (state: string) =>
    db.run(
      `INSERT OR REPLACE INTO card_tx (id, pos_id, kind, order_id, amount_cents, state, started_at, updated_at)
        VALUES ('charge', 'pos', 'payment', 'order', 1000, ?, '', '')`,
      [state],
    );
  charge('awaiting_result');
  expect(() => end(db, 'order')).toThrow('A card may have paid for order order');
  charge('declined');
  end(db, 'order');
  expect(readOrder(db, 'order')!.status).not.toBe('open');
});
