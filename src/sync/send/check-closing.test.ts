import { beforeEach, expect, it, vi } from 'vitest';
import {
  AddOrderItemDocument,
  CloseOrderDocument,
  RemoveOrderItemDocument,
  UpdateOrderItemDocument,
} from '../../api/operations/orders/orders';
import { RecordPaymentDocument } from '../../api/operations/payments/payments';
import type { PaymentMethod } from '../../api/schema-enums';
import { newId } from '../../platform/random/new-id';
import { orderTotals } from '../../store/orders/order-totals';
import { readOrder } from '../../store/orders/work-order';
import { readItems, removeItem } from '../../store/orders/work-order-item';
import { collectedCentsOf, remainingCentsOf } from '../../store/payments/collected-money';
import { doUpdateItemQuantity } from '../gestures/lines/item-quantity';
import { doCloseOrder, doCloseOverpaidOrder } from '../gestures/order/order-life';
import { noteRestGivenBack } from '../outbox/queue/command-moves';
import { flaggedCommands, ordersToGiveBackOn } from '../outbox/queue/outbox-queries';
import { unseenOutcomes } from '../outbox/queue/unseen-outcomes';
import { discardFlaggedGesture } from './discards/discard-flagged';
import { roundHeads, sendAll } from './send-passes';
import { openTillWithCloud, type TillWithCloud } from './till-fixture';

let till: TillWithCloud;
let orderId: string;
beforeEach(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  till = openTillWithCloud();
  orderId = till.open('porto-tavolo-4');
  till.add(orderId);
  await sendEverything();
});

async function sendEverything(): Promise<void> {
  while (roundHeads(till.db).length > 0) await sendAll(till.sender, till.db);
}

const locationId = 'porto';
/** Another till orders one more pizza. */
const orderElsewhere = () =>
  till.sender.execute(AddOrderItemDocument, {
    input: { id: newId(), orderId, locationId, productId: 'margherita', quantity: 1, modifierOptionIds: [] },
  } as never);
const ended = () => [readOrder(till.db, orderId)!.status, till.serverOrder(orderId)!.status];
/** Whether each bill that wasn't paid is open again. */
const told = () =>
  unseenOutcomes(till.db)
    .filter(({ rule }) => rule === 'order_not_paid')
    .map(({ state }) => state === 'discarded');

it('brings a bill back open with the dish that this till had not heard of, and says so', async () => {
  await orderElsewhere();
  till.pay(orderId);
  await sendEverything();
  expect(ended()).toEqual(['open', 'open']);
  expect(readItems(till.db, orderId)).toHaveLength(2);
  expect(remainingCentsOf(till.db, orderId, 1500)).toBe(750);
  expect(told()).toEqual([true]);
  till.pay(orderId, 750);
  await sendEverything();
  expect(ended()).toEqual(['closed', 'closed']);
});

it('brings a bill back open when a colleague has ordered one more of the same dish', async () => {
  const { id } = readItems(till.db, orderId)[0]!;
  await till.sender.execute(UpdateOrderItemDocument, { input: { id, locationId, quantity: 2 } } as never);
  till.pay(orderId);
  await sendEverything();
  expect(ended()).toEqual(['open', 'open']);
  expect(remainingCentsOf(till.db, orderId, 1500)).toBe(750);
  expect(unseenOutcomes(till.db)).toMatchObject([{ facts: { cents: 750 } }]);
});

it('closes the bill that guests have seen when the cloud refused to take one of a dish off', async () => {
  const { id } = readItems(till.db, orderId)[0]!;
  doUpdateItemQuantity(till.db, id, 2);
  await sendEverything();
  doUpdateItemQuantity(till.db, id, 1);
  till.faults.next({ kind: 'refused', code: 'ORDERS_VALIDATION_ERROR', rule: 'item_quantity_below_handled' });
  till.pay(orderId);
  await sendEverything();
  expect([...ended(), ...told()]).toEqual(['closed', 'closed', false]);
});

it.each([
  ['puts what guests paid for a dish on the bill that a colleague took off since', false, 1500],
  ['leaves a bill as low as this till showed it: its guests have the rest back', true, 750],
])('%s', async (_what, isHeardOf, totalCents) => {
  const dish = till.add(orderId);
  await sendEverything();
  const remove = async () => {
    const input = { id: dish, locationId };
    await till.sender.execute(RemoveOrderItemDocument, { input } as never);
  };
  if (isHeardOf) {
    till.take(orderId, 1500);
    await sendEverything();
    await remove();
    removeItem(till.db, dish);
    doCloseOverpaidOrder(till.db, orderId);
  } else {
    till.pay(orderId);
    await sendAll(till.sender, till.db);
    await remove();
  }
  await sendEverything();
  expect(till.serverOrder(orderId)).toMatchObject({ status: 'closed', paidCents: 1500, totalCents });
  expect(orderTotals(till.db, orderId).totalCents).toBe(totalCents);
  expect(told()).toEqual([]);
});

it('keeps on the bill what guests had back too little of, because a colleague had taken off one dish more', async () => {
  const dishes = [till.add(orderId), till.add(orderId)];
  till.take(orderId, 2250);
  await sendEverything();
  for (const id of dishes) await till.sender.execute(RemoveOrderItemDocument, { input: { id, locationId } } as never);
  removeItem(till.db, dishes[0]!);
  doCloseOverpaidOrder(till.db, orderId);
  await sendEverything();
  expect(till.serverOrder(orderId)).toMatchObject({ status: 'closed', paidCents: 2250, totalCents: 1500 });
});

it('brings a bill back open when its payment was refused and given up', async () => {
  till.pay(orderId);
  till.faults.next({ kind: 'refused', code: 'PAYMENTS_VALIDATION_ERROR', rule: 'payment_id_taken' });
  await sendAll(till.sender, till.db);
  discardFlaggedGesture(till.db, flaggedCommands(till.db)[0]!);
  await sendEverything();
  expect(ended()).toEqual(['open', 'open']);
  expect(remainingCentsOf(till.db, orderId, 750)).toBe(750);
});

it.each([{ kind: 'lost' }, { kind: 'cut' }] as const)('asks again when nobody answered (%j)', async (fault) => {
  till.pay(orderId);
  await sendAll(till.sender, till.db);
  till.faults.next(fault);
  expect(await sendAll(till.sender, till.db)).toMatchObject({ unanswered: 1 });
  expect(ended()).toEqual(['closed', 'open']);
  await sendEverything();
  expect([...ended(), ...told()]).toEqual(['closed', 'closed']);
});

it('leaves a bill alone that another till has closed', async () => {
  till.pay(orderId);
  await sendAll(till.sender, till.db);
  await orderElsewhere();
  await till.sender.execute(CloseOrderDocument, {
    input: { orderId, locationId, reconcile: { occurredAt: new Date().toISOString() } },
  } as never);
  await sendEverything();
  expect([...ended(), ...told()]).toEqual(['closed', 'closed']);
});

it('closes the bill of a guest whose invoice follows', async () => {
  const key = newId();
  const method: PaymentMethod = 'fatturaASeguire' as PaymentMethod;
  await till.sender.execute(RecordPaymentDocument, {
    input: {
      id: key,
      idempotencyKey: key,
      orderId,
      locationId,
      method,
      mode: 'full',
      emissionType: 'receipt',
      customerId: 'cliente-1',
    },
  } as never);
  expect(till.serverOrder(orderId)).toMatchObject({ paidCents: 0 });
  doCloseOrder(till.db, orderId);
  await sendEverything();
  expect([...ended(), ...told()]).toEqual(['closed', 'closed']);
});

it('says so when a dish was ordered between the last look at the bill and its closing', async () => {
  till.pay(orderId);
  await sendAll(till.sender, till.db);
  const { execute } = till.sender;
  const sender: typeof till.sender = {
    async execute(document, variables, options) {
      if ((document as unknown) === CloseOrderDocument) await orderElsewhere();
      return execute(document, variables, options);
    },
  };
  await sendAll(sender, till.db);
  expect([...ended(), ...told()]).toEqual(['closed', 'closed', false]);
});

it('has the guests’ money given back, once, when a dish was taken off in that moment', async () => {
  const dish = till.add(orderId);
  till.pay(orderId);
  const { execute } = till.sender;
  const sender: typeof till.sender = {
    async execute(document, variables, options) {
      if ((document as unknown) === CloseOrderDocument) {
        await execute(RemoveOrderItemDocument, { input: { id: dish, locationId } } as never);
      }
      return execute(document, variables, options);
    },
  };
  while (roundHeads(till.db).length > 0) await sendAll(sender, till.db);
  expect(ended()).toEqual(['closed', 'closed']);
  expect(ordersToGiveBackOn(till.db)).toEqual([orderId]);
  expect(collectedCentsOf(till.db, orderId) - orderTotals(till.db, orderId).totalCents).toBe(750);
  noteRestGivenBack(till.db, orderId);
  expect(ordersToGiveBackOn(till.db)).toEqual([]);
});

it('keeps the bill of new guests apart from one that came back open at their table', async () => {
  await orderElsewhere();
  till.pay(orderId);
  const next = till.open('porto-tavolo-4');
  till.add(next);
  await sendEverything();
  expect(flaggedCommands(till.db)).toEqual([]);
  expect(ended()).toEqual(['open', 'open']);
  expect(till.serverOrder(next)).toMatchObject({ status: 'open', tableId: null, totalCents: 750 });
});
