import { beforeEach, expect, it, vi } from 'vitest';
import { AddFreeOrderItemDocument } from '../../api/operations/orders/orders';
import { newId } from '../../platform/random/new-id';
import { orderTotals } from '../../store/orders/order-totals';
import { readItems } from '../../store/orders/work-order-item';
import { doApplyDiscount } from '../gestures/discounts/apply-discount';
import { doAddOrderItem } from '../gestures/lines/add-item';
import { doUpdateItemQuantity } from '../gestures/lines/item-quantity';
import { doRemoveOrderItem } from '../gestures/lines/remove-item';
import { doSetOrderItemModifiers } from '../gestures/modifiers/set-item-modifiers';
import { doCreateOrder } from '../gestures/order/order-life';
import { doAddFreeItem } from '../gestures/prices/add-free-item';
import { doUpdateItemPrice } from '../gestures/prices/update-price';
import { recordPaymentCommand } from '../outbox/commands/order-commands';
import { enqueue } from '../outbox/queue/enqueue';
import { flaggedCommands, pendingCount } from '../outbox/queue/outbox-queries';
import { sendAll } from '../send/send-passes';
import { openTillWithCloud, type TillWithCloud } from '../send/till-fixture';

const COVER = { productId: 'coperto', name: 'Coperto', unitPriceCents: 250, vatRatePercent: 10 };
const extra = (name: string, unitPriceCents: number) => ({
  optionId: `aggiunte-add-${name.toLowerCase()}`,
  productId: name,
  name,
  unitPriceCents,
  vatRateBasisPoints: 1000,
});
const OLIVES = extra('Olive', 100);
const ROCKET = extra('Rucola', 100);

let till: TillWithCloud;
beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  till = openTillWithCloud();
});

async function sendEverything(): Promise<void> {
  for (let pass = 0; pass < 50 && pendingCount(till.db) > 0; pass += 1) await sendAll(till.sender, till.db);
  expect([pendingCount(till.db), flaggedCommands(till.db)]).toEqual([0, []]);
}

it('says what was done offline about covers, modifiers and discounts in the ids that the cloud gives them', async () => {
  const { db } = till;
  const order = { locationId: 'porto', tableId: 'porto-tavolo-1', channel: 'dine_in' } as const;
  const orderId = doCreateOrder(db, { ...order, people: 2, cover: COVER });
  const linesNamed = (name: string) => readItems(db, orderId).filter((line) => line.name === name);
  const pizza = { productId: 'margherita', name: 'Margherita', unitPriceCents: 750, vatRateBasisPoints: 1000 };
  const itemId = doAddOrderItem(db, { orderId, ...pizza, quantity: 1, modifiers: [OLIVES, ROCKET] });
  doSetOrderItemModifiers(db, { itemId, modifiers: [ROCKET, OLIVES], printCorrection: false });
  doAddFreeItem(db, { orderId, name: 'Torta', unitPriceCents: 500, vatRateBasisPoints: 2200, quantity: 1 });

  doApplyDiscount(db, { orderId, amountCents: 300 });
  const [olives] = linesNamed('Olive').filter(({ status }) => status === 'new');
  const [cover] = linesNamed('Coperto');
  doUpdateItemPrice(db, olives!.id, 150);
  doUpdateItemPrice(db, cover!.id, 200);
  const shares = linesNamed('Sconto');
  expect(shares).toHaveLength(2);
  for (const { id } of shares) doRemoveOrderItem(db, { orderId, itemId: id });
  await sendEverything();
  expect(till.serverOrder(orderId)!.totalCents).toBe(orderTotals(db, orderId).totalCents);

  // Somebody was still typing when the cloud gave the lines its ids.
  doUpdateItemPrice(db, olives!.id, 170);
  doUpdateItemQuantity(db, cover!.id, 3);
  await sendEverything();
  expect(till.serverOrder(orderId)!.totalCents).toBe(orderTotals(db, orderId).totalCents);

  // Guests had chosen what to pay for before the cloud knew their table.
  const id = newId();
  const items = [olives!, cover!].map((line) => ({ orderItemId: line.id, quantity: 1 }));
  const payment = {
    id,
    idempotencyKey: id,
    orderId,
    locationId: 'porto',
    method: 'cash',
    mode: 'items',
    items,
  } as const;
  const variables = { ...payment, items, emissionType: 'receipt', chargedAmountCents: 370 } as const;
  enqueue(db, recordPaymentCommand({ variables, occurredAt: new Date().toISOString() }));
  await sendEverything();
  expect(till.serverPayments(orderId)).toMatchObject([{ idempotencyKey: id, amountCents: 370 }]);
});

it("keeps the ids of its own discounts when the cloud spreads them over another till's dishes", async () => {
  const { db } = till;
  const orderId = till.open();
  till.add(orderId, 750);
  await sendEverything();
  const cake = { orderId, name: 'Torta', unitPriceCents: 500, quantity: 1 };
  const fromElsewhere = { ...cake, id: newId(), locationId: 'porto', vatRate: 2200 };
  await till.sender.execute(AddFreeOrderItemDocument, { input: fromElsewhere });

  // Nothing is left at the pizza's rate, so the second one is all at the cake's.
  doApplyDiscount(db, { orderId, amountCents: 750 });
  doAddFreeItem(db, { ...cake, vatRateBasisPoints: 2200 });
  doApplyDiscount(db, { orderId, amountCents: 100 });
  await sendEverything();
  expect(till.serverOrder(orderId)!.totalCents).toBe(750 + 2 * 500 - 750 - 100);
});
