import { beforeEach, expect, it, vi } from 'vitest';
import { newId } from '../../platform/random/new-id';
import { orderTotals } from '../../store/orders/order-totals';
import { readItems } from '../../store/orders/work-order-item';
import { doApplyDiscount } from '../gestures/discounts/apply-discount';
import { doAddOrderItem } from '../gestures/lines/add-item';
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
  while (pendingCount(till.db) > 0) await sendAll(till.sender, till.db);
  expect(flaggedCommands(till.db)).toEqual([]);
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
  const variables = { ...payment, items, emissionType: 'receipt', chargedAmountCents: 350 } as const;
  enqueue(db, recordPaymentCommand({ variables, occurredAt: new Date().toISOString() }));
  await sendEverything();
  expect(till.serverPayments(orderId)).toMatchObject([{ idempotencyKey: id, amountCents: 350 }]);
});
