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
import { remainingCentsOf, settledCentsOf } from '../../store/payments/collected-money';
import { doUpdateItemQuantity } from '../gestures/lines/item-quantity';
import { doRemoveOrderItem } from '../gestures/lines/remove-item';
import { doCloseOrder, doCloseOverpaidOrder } from '../gestures/order/order-life';
import { noteGivenBack } from '../outbox/queue/command-moves';
import { flaggedCommands, ordersToGiveBackOn, readCommand } from '../outbox/queue/outbox-queries';
import { unseenOutcomes } from '../outbox/queue/unseen-outcomes';
import { discardFlaggedGesture } from './discards/discard-flagged';
import { returnPayment } from './questions/return-payment';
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
    doCloseOverpaidOrder(till.db, orderId, 750);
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
  doCloseOverpaidOrder(till.db, orderId, 750);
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

it('sends money that was taken after the closing before it, when the payment that closed the bill was given back', async () => {
  till.pay(orderId);
  till.take(orderId, 750);
  till.faults.next({ kind: 'refused', code: 'PAYMENTS_VALIDATION_ERROR', rule: 'payment_id_taken' });
  await sendAll(till.sender, till.db);
  const [refused] = flaggedCommands(till.db);
  till.db.transaction(() => returnPayment(till.db, readCommand(till.db, refused!.id)!));
  await sendEverything();
  expect(till.serverOrder(orderId)).toMatchObject({ status: 'closed', paidCents: 750, totalCents: 750 });
  expect([flaggedCommands(till.db), told()]).toEqual([[], []]);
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

/** Another till notes that the guest's invoice follows. */
async function invoiceLater(): Promise<void> {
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
}

it('closes the bill of a guest whose invoice follows', async () => {
  await invoiceLater();
  doCloseOrder(till.db, orderId);
  await sendEverything();
  expect([...ended(), ...told()]).toEqual(['closed', 'closed']);
});

it.each([
  ['has paid', async () => void (till.pay(orderId), await sendAll(till.sender, till.db))],
  ['gets an invoice later', async () => void (await invoiceLater(), doCloseOrder(till.db, orderId))],
])('says what a dish cost that was ordered while the bill of a guest who %s was closing', async (_how, settle) => {
  await settle();
  const { execute } = till.sender;
  const sender: typeof till.sender = {
    async execute(document, variables, options) {
      if ((document as unknown) === CloseOrderDocument) await orderElsewhere();
      return execute(document, variables, options);
    },
  };
  await sendAll(sender, till.db);
  expect([...ended(), ...told()]).toEqual(['closed', 'closed', false]);
  expect(unseenOutcomes(till.db)).toMatchObject([{ facts: { cents: 750 } }]);
});

it.each([
  ['the guests’ money given back', async () => void till.pay(orderId)],
  ['the invoice that follows put right', async () => void (await invoiceLater(), doCloseOrder(till.db, orderId))],
])('has %s, once, when a dish was taken off in that moment', async (_what, settle) => {
  const dish = till.add(orderId);
  await sendEverything();
  await settle();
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
  expect(ordersToGiveBackOn(till.db)).toEqual([{ orderId, givenBackCents: 0 }]);
  expect(settledCentsOf(till.db, orderId) - orderTotals(till.db, orderId).totalCents).toBe(750);
  noteGivenBack(till.db, orderId, 750);
  expect(ordersToGiveBackOn(till.db)).toEqual([]);
});

it('tells nobody again of an invoice that was too high when they closed its bill', async () => {
  const dish = till.add(orderId);
  await sendEverything();
  await invoiceLater();
  doRemoveOrderItem(till.db, { orderId, itemId: dish });
  doCloseOrder(till.db, orderId);
  await sendEverything();
  expect(till.serverOrder(orderId)).toMatchObject({ status: 'closed', totalCents: 750 });
  expect(ordersToGiveBackOn(till.db)).toEqual([]);
});

it.each<[what: string, removed: number, ordered: number, rule: string | null, cents: number]>([
  ['the rest, when one more dish was taken off', 1, 0, 'order_overpaid', -750],
  ['nothing, when all is as they saw it', 0, 0, null, 0],
  ['what is due, when a colleague has ordered', 0, 1, 'order_not_paid', 750],
  ['what is due, when a colleague has ordered more than they had back', 0, 2, 'order_not_paid', 1500],
])('tells whoever has given money back and closed: %s', async (_what, removed, ordered, rule, cents) => {
  const [gone, other] = [till.add(orderId), till.add(orderId)];
  till.take(orderId, 2250);
  await sendEverything();
  const remove = (id: string) => till.sender.execute(RemoveOrderItemDocument, { input: { id, locationId } } as never);
  await remove(gone);
  removeItem(till.db, gone);
  doCloseOverpaidOrder(till.db, orderId, 750);
  const sender: typeof till.sender = {
    async execute(document, variables, options) {
      if ((document as unknown) === CloseOrderDocument) {
        if (removed) await remove(other);
        for (let dish = 0; dish < ordered; dish++) await orderElsewhere();
      }
      return till.sender.execute(document, variables, options);
    },
  };
  while (roundHeads(till.db).length > 0) await sendAll(sender, till.db);
  expect(ended()).toEqual(['closed', 'closed']);
  const [closing] = till.db.all<{ rule: string | null; facts: string }>(
    `SELECT rule, facts FROM outbox_command WHERE kind = 'closeOrder'`,
  );
  expect(closing!.rule).toBe(rule ?? 'rest_given_back');
  expect(JSON.parse(closing!.facts).cents ?? 0).toBe(cents);
});

it('has the rest given back when a colleague had taken money that this till had not heard of', async () => {
  const dish = till.add(orderId);
  till.take(orderId, 1250);
  await sendEverything();
  const key = newId();
  const cash = { method: 'cash', mode: 'custom', emissionType: 'receipt', amountCents: 250 };
  await till.sender.execute(RecordPaymentDocument, {
    input: { id: key, idempotencyKey: key, orderId, locationId, ...cash },
  } as never);
  await till.sender.execute(RemoveOrderItemDocument, { input: { id: dish, locationId } } as never);
  removeItem(till.db, dish);
  doCloseOverpaidOrder(till.db, orderId, 500);
  await sendEverything();
  expect(ended()).toEqual(['closed', 'closed']);
  expect(till.serverOrder(orderId)).toMatchObject({ paidCents: 1500, totalCents: 750 });
  expect(ordersToGiveBackOn(till.db)).toEqual([{ orderId, givenBackCents: 500 }]);
});

it('tells what is due when the office has undone a payment of which guests had some back', async () => {
  const dish = till.add(orderId);
  const undone = till.take(orderId, 1500);
  await sendEverything();
  doRemoveOrderItem(till.db, { orderId, itemId: dish });
  const { payments } = till.cloud.state;
  payments.put({ ...payments.get(undone)!, status: 'canceled' });
  doCloseOverpaidOrder(till.db, orderId, 750);
  await sendEverything();
  expect(unseenOutcomes(till.db)).toMatchObject([{ rule: 'order_not_paid', facts: { cents: 1500 } }]);
});

it.each([false, true])(
  'tells whoever gave money back on a bill that another till had closed (changed here: %s)',
  async (isChanged) => {
    till.take(orderId, 750);
    await sendEverything();
    await till.sender.execute(CloseOrderDocument, {
      input: { orderId, locationId, reconcile: { occurredAt: new Date().toISOString() } },
    } as never);
    if (isChanged) doRemoveOrderItem(till.db, { orderId, itemId: readItems(till.db, orderId)[0]!.id });
    doCloseOverpaidOrder(till.db, orderId, 750);
    await sendEverything();
    expect(unseenOutcomes(till.db).filter(({ kind }) => kind === 'closeOrder')).toMatchObject([
      { rule: 'order_not_paid', facts: { cents: 750 } },
    ]);
  },
);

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
