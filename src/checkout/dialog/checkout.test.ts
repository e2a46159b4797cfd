import { expect, it, vi } from 'vitest';
import { RecordPaymentDocument } from '../../api/operations/payments/payments';
import { stepPickedQuantity } from '../../domain/payments/checkout/item-picks';
import { log } from '../../platform/log';
import { owedReceipts } from '../../print/ledger/owed-receipts';
import { upsertLocalCustomerFields } from '../../store/customers/customers';
import { addItem } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { readItem, readItems } from '../../store/orders/work-order-item';
import { readOrderPayments } from '../../store/payments/local-payment';
import { writeSessionChoice } from '../../store/settings/session-choice';
import { doSubmitOrder } from '../../sync/gestures/kitchen/submit-order';
import { doRemoveOrderItem } from '../../sync/gestures/lines/remove-item';
import { doCloseOrder } from '../../sync/gestures/order/order-life';
import { doSetOrderPeople } from '../../sync/gestures/order/table-and-covers';
import { pullOrder } from '../../sync/pull/pull-orders';
import { pullOrderPayments } from '../../sync/pull/pull-payments';
import { openCheckout } from '../services/checkout-fixture';
import { Checkout } from './checkout';
import type { CheckoutOpened } from './checkout-opened';

const authorize = vi.hoisted(() => vi.fn(async (): Promise<string | null> => 'marta'));
vi.mock('../../accounts/authorize/authorize', () => ({ authorize }));

/** An order of 20 euros, and the checkout on it. */
async function openOn(facts: Partial<CheckoutOpened> = {}, options: Parameters<typeof openCheckout>[0] = {}) {
  vi.spyOn(log, 'info').mockReturnValue();
  const till = await openCheckout(options);
  const { db, services } = till;
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 800);
  till.sell(orderId, 'Vino', 600, 2200, 2);
  const fields = { vatNumber: 'IT01234567890', legalStreet: 'Via Prè', legalPostalCode: '16126', legalCity: 'Genova' };
  upsertLocalCustomerFields(db, { id: 'rossi', locationId: 'porto', origin: 'device', kind: 'fiscal', fields });
  const register = { onClose: vi.fn(), onChanged: vi.fn(), onPrebillDiscard: vi.fn() };
  const checkout = new Checkout({ orderId, quick: null, ...facts }, { db, locationId: 'porto', services, ...register });
  return {
    ...till,
    ...register,
    orderId,
    checkout,
    press: () => checkout.confirm(checkout.view()),
    dish: (name: string) => readItems(db, orderId).find((line) => line.name === name)!.id,
    taken: () => readOrderPayments(db, orderId).map(({ method, amountCents }) => [method, amountCents]),
  };
}

it('takes the money once, however often it is pressed', async () => {
  const { checkout, taken, onClose } = await openOn();
  const seen = checkout.view();
  for (let press = 0; press < 3; press++) checkout.confirm(seen);
  expect(taken()).toEqual([['cash', 2000]]);
  expect(onClose).toHaveBeenCalledOnce();
});

it('takes nothing for an order that was closed elsewhere', async () => {
  const { db, checkout, taken, press, orderId } = await openOn();
  doCloseOrder(db, orderId);
  expect(checkout.stageOn(checkout.view().bill)).toMatchObject({ title: 'Ordine già chiuso' });
  press();
  expect(checkout.getState().stage).toMatchObject({ kind: 'stopped', title: 'Ordine già chiuso', canRetry: false });
  expect(taken()).toEqual([]);
});

it('shows a bill that has changed before it takes the money', async () => {
  const { checkout, taken, press, sell, orderId } = await openOn();
  const seen = checkout.view();
  sell(orderId, 'Caffè', 120);
  checkout.confirm(seen);
  expect(taken()).toEqual([]);
  expect(checkout.getState().errorText).toMatch('Il conto è cambiato');
  press();
  expect(taken()).toEqual([['cash', 2120]]);
});

it('doesn’t take a dish’s money when another till was faster', async () => {
  const { checkout, taken, press, dish, services, request, orderId } = await openOn();
  const wine = { orderItemId: dish('Vino'), quantity: 2 };
  checkout.editAmount(() => ({ mode: 'items', items: [wine] }));
  const seen = checkout.view();
  services.recordPayment(request(orderId, { mode: 'items', items: [{ ...wine, quantity: 1 }] }));
  checkout.confirm(seen);
  expect(taken()).toEqual([['cash', 600]]);
  press();
  expect(taken()).toEqual([
    ['cash', 600],
    ['cash', 600],
  ]);
});

it('takes money for no dish while it doesn’t know which ones another till has cashed', async () => {
  const { db, executor, checkout, taken, press, dish, send, orderId } = await openOn();
  await send();
  const items = [{ orderItemId: dish('Focaccia'), quantity: 1 }];
  const payment = { id: 'elsewhere', idempotencyKey: 'elsewhere', method: 'cash', emissionType: 'receipt' } as const;
  const input = { ...payment, orderId, locationId: 'porto', mode: 'items', items } as const;
  await executor.execute(RecordPaymentDocument, { input });
  await pullOrder(executor, db, 'porto', orderId);
  checkout.editAmount(() => ({ mode: 'items', items }));
  press();
  expect(checkout.view().reason).toMatch('Un’altra cassa ha appena incassato');
  await pullOrderPayments(executor, db, 'porto', orderId);
  expect(checkout.view()).toMatchObject({ amountCents: 0, bill: { remainingCents: 1200 } });
  checkout.editAmount(() => ({ mode: 'full' }));
  press();
  expect(taken()).toEqual([['cash', 1200]]);
});

it('goes on charging a cover that the cloud renames while the guest chooses', async () => {
  const { db, checkout, dish, orderId, send } = await openOn();
  const cover = { productId: 'coperto', name: 'Coperto', unitPriceCents: 250, vatRatePercent: 10 };
  doSetOrderPeople(db, { orderId, people: 3, cover });
  const pickOne = () =>
    checkout.editAmount(({ items }) => ({ mode: 'items', items: stepPickedQuantity(items, dish('Coperto'), 1, 3) }));
  pickOne();
  await send();
  expect(checkout.view().amountCents).toBe(250);
  pickOne();
  expect(checkout.view().amountCents).toBe(500);
});

it('takes no money for single dishes once somebody has paid by amount', async () => {
  const { checkout, taken, press, dish, services, request, orderId } = await openOn();
  checkout.editAmount(() => ({ mode: 'items', items: [{ orderItemId: dish('Focaccia'), quantity: 1 }] }));
  services.recordPayment(request(orderId, { mode: 'custom', amountInput: '5' }));
  press();
  expect(taken()).toEqual([['cash', 500]]);
  expect(checkout.view().reason).toMatch('non si sa quali piatti copre');
});

it('goes on with the next part of a split until the bill is paid', async () => {
  const { checkout, taken, press, onClose } = await openOn();
  checkout.editAmount(() => ({ mode: 'equal_split', splitParts: '3', partsCovered: '1' }));
  for (const part of [1, 2, 3]) {
    expect([checkout.getState().stage.kind, checkout.view().values.mode]).toEqual(['amount', 'equal_split']);
    press();
    expect(taken()).toHaveLength(part);
  }
  const parts = taken().map(([, cents]) => cents);
  expect(parts.sort()).toEqual([666, 667, 667]);
  expect(onClose).toHaveBeenCalledOnce();
});

it.each([
  ['guests get back', 'cash', 'overpaidCents'],
  ['the invoice to follow is too high by', 'fatturaASeguire', 'overInvoicedCents'],
] as const)('says what %s before their bill closes, and records nothing', async (_what, method, excess) => {
  const { db, checkout, taken, dish, services, request, orderId, onClose } = await openOn();
  const customer = { customerId: 'rossi', customerKind: 'fiscal' } as const;
  services.recordPayment(request(orderId, { ...customer, method, mode: 'custom', amountInput: '15' }));
  const sendBack = (name: string) => doRemoveOrderItem(db, { orderId, itemId: dish(name) });
  sendBack('Focaccia');
  const seen = checkout.view().bill;
  expect(seen).toMatchObject({ isPaid: true, overpaidCents: 0, overInvoicedCents: 0, [excess]: 300 });
  // What the guests get back stays on a receipt; an invoice that follows is still to be made.
  expect(seen.hasReceipt).toBe(excess === 'overpaidCents');

  sendBack('Vino');
  checkout.closeBill(seen);
  expect(checkout.getState().errorText).toMatch('Il conto è cambiato');
  expect([checkout.view().bill[excess], readOrder(db, orderId)!.status]).toEqual([1500, 'open']);
  checkout.closeBill(checkout.view().bill);
  expect([taken(), readOrder(db, orderId)!.status]).toEqual([[[method, 1500]], 'closed']);
  expect(onClose).toHaveBeenCalledOnce();
});

it('has a coffee on the house made before its bill closes, where the button does that for a payment', async () => {
  const { db, checkout, dish, orderId } = await openOn({ print: { sendUnsent: true } });
  for (const name of ['Focaccia', 'Vino']) doRemoveOrderItem(db, { orderId, itemId: dish(name) });
  addItem(db, orderId, 'coffee', { unitPriceCents: 0, primaryDepartmentIds: ['bar'] });
  checkout.closeBill(checkout.view().bill);
  expect([readItem(db, 'coffee')?.status, readOrder(db, orderId)!.status]).toEqual(['fired', 'closed']);
});

it.each([
  ['the cloud sends to the kitchen', 'kitchen_release_at'],
  ['was taken here for later, and not sent yet', 'scheduled_at'],
])('leaves an order open that %s, and asks nobody to close it', async (_, column) => {
  const { db, orderId, checkout, press, taken, onClose } = await openOn();
  const later = new Date(Date.now() + 3_600_000).toISOString();
  db.run(`UPDATE work_order SET ${column} = ? WHERE id = ?`, [later, orderId]);
  press();
  expect([taken(), readOrder(db, orderId)!.status, onClose.mock.calls]).toEqual([[['cash', 2000]], 'open', [[true]]]);
  expect(checkout.view().bill).toMatchObject({ isPaid: true, waitsForKitchen: true });
});

it.each([
  ['closes', 'a drink that is new', 'bar', 'closed'],
  ['keeps', 'more for the kitchen to cook', 'kitchen', 'open'],
])('%s an order for later whose dishes the kitchen has had, with %s', async (_does, _what, department, status) => {
  const { db, orderId, press } = await openOn();
  const scheduledAt = new Date(Date.now() + 3_600_000).toISOString();
  db.run(`UPDATE work_order SET channel = 'takeaway', scheduled_at = ? WHERE id = ?`, [scheduledAt, orderId]);
  addItem(db, orderId, 'pizza', { primaryDepartmentIds: ['kitchen'] });
  doSubmitOrder(db, orderId);
  addItem(db, orderId, 'more', { primaryDepartmentIds: [department] });
  press();
  expect(readOrder(db, orderId)!.status).toBe(status);
});

it('says so when the payment could not be written, and takes no second one', async () => {
  const errors = vi.spyOn(log, 'error').mockReturnValue();
  const { db, checkout, taken, press, onClose } = await openOn();
  db.exec(`CREATE TRIGGER full_disk BEFORE INSERT ON outbox_command BEGIN SELECT RAISE(ABORT, 'disk full'); END`);
  press();
  press();
  expect(checkout.getState().stage).toMatchObject({ title: 'Incasso da sistemare', canRetry: false });
  expect([taken(), errors.mock.calls.length, onClose.mock.calls.length]).toEqual([[], 1, 0]);
});

it('keeps the checkout open when the pre-bill doesn’t come out', async () => {
  vi.spyOn(log, 'error').mockReturnValue();
  const answers = [{ status: 'skipped', reason: 'manca la carta' } as const, { status: 'already_known' } as const];
  const { checkout, press, onClose } = await openOn({}, { printing: { printCopy: () => answers.shift()! } });
  checkout.pickDocument('pre_bill');
  press();
  expect(checkout.getState().errorText).toBe('Il preconto non è stato stampato: manca la carta.');
  expect(onClose).not.toHaveBeenCalled();
  press();
  expect(onClose).toHaveBeenCalledOnce();
});

it('follows the customer with the document', async () => {
  const { checkout } = await openOn();
  const chosen = () => {
    const { plan, reason } = checkout.view();
    return [plan.selection.document, reason];
  };
  checkout.pickCustomer('rossi');
  expect(chosen()).toEqual(['invoice', null]);
  checkout.pickCustomer(null);
  expect(chosen()).toEqual(['receipt', null]);
  checkout.pickCustomer('not downloaded yet');
  checkout.pickDocument('invoice');
  expect(chosen()).toEqual(['receipt', null]);

  const { checkout: invoice } = await openOn({ invoice: { customerId: null } });
  expect(invoice.view().reason).toBe('Per la fattura serve un cliente: sceglilo qui sopra.');
  invoice.pickCustomer('rossi');
  expect(invoice.view()).toMatchObject({ label: 'Paga €20,00', reason: null, form: { emissionType: 'invoice' } });
  const { checkout: known } = await openOn({ invoice: { customerId: 'rossi' } });
  known.goOn(true);
  expect(known.view().form).toMatchObject({ emissionType: 'invoice', customerId: 'rossi' });
});

it('confirms a quick payment by itself, but never an invoice', async () => {
  for (const [document, method, payments] of [
    ['invoice', 'cash', []],
    ['receipt', 'fatturaASeguire', []],
    ['receipt', 'cash', [['cash', 2000]]],
  ] as const) {
    const { checkout, taken } = await openOn({ quick: 'cash' });
    checkout.pickCustomer('rossi');
    checkout.pickDocument(document);
    checkout.pickMethod(method);
    checkout.confirmByItself(checkout.view());
    expect(taken()).toEqual(payments);
  }
});

it('leaves the receipt to the till that has a printer, and says so first when that till is silent', async () => {
  let isHubSilent = true;
  const { db, checkout, taken, receipts, press } = await openOn(
    { quick: 'cash' },
    { printing: { isHubSilent: () => isHubSilent } },
  );
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'porto-cassa-2', menuId: 'menu' });
  checkout.confirmByItself(checkout.view());
  expect([taken(), checkout.view().outlook.notice]).toEqual([[], expect.stringMatching('ora non risponde')]);
  isHubSilent = false;
  checkout.confirmByItself(checkout.view());
  // Whoever reads why they should wait hasn't said yes to anything, nor by looking at the amount once more.
  checkout.showAmount();
  checkout.showDocument();
  checkout.confirmByItself(checkout.view());
  expect(taken()).toEqual([]);
  press();
  expect([taken(), receipts, owedReceipts(db)]).toEqual([[['cash', 2000]], [], []]);
});

it('takes no cash by itself from a guest who has chosen a gift card', async () => {
  let isHubSilent = true;
  const { db, checkout, taken } = await openOn({ quick: 'cash' }, { printing: { isHubSilent: () => isHubSilent } });
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'porto-cassa-2', menuId: 'menu' });
  checkout.confirmByItself(checkout.view());
  checkout.editGiftCard({ isChosen: true });
  isHubSilent = false;
  checkout.confirmByItself(checkout.view());
  expect(taken()).toEqual([]);
});

it('asks how the second guest pays, after the first one confirmed by hand', async () => {
  let isHubSilent = true;
  const { db, checkout, taken, press } = await openOn(
    { quick: 'cash' },
    { printing: { isHubSilent: () => isHubSilent } },
  );
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'porto-cassa-2', menuId: 'menu' });
  checkout.editAmount(() => ({ mode: 'equal_split', splitParts: '2', partsCovered: '1' }));
  press();
  isHubSilent = false;
  checkout.showDocument();
  checkout.confirmByItself(checkout.view());
  expect(taken()).toEqual([['cash', 1000]]);
});

it('takes no gift card for an invoice, even before its customer is chosen', async () => {
  const { checkout } = await openOn({ invoice: { customerId: null } });
  expect(checkout.view().giftCard).toBeNull();
});

it.each([
  { ordered: 'nothing', signer: 'marta' },
  { ordered: 'champagne', signer: null },
  { ordered: 'champagne', isRefused: true, signer: null },
])(
  'gives up an order as approved, when $ordered was ordered since: $signer',
  async ({ ordered, isRefused, signer }) => {
    const till = await openOn();
    const { checkout, onPrebillDiscard } = till;
    checkout.serve({ ...till, locationId: 'porto', prebillMode: 'combined' }, true);
    await checkout.armDiscard();
    if (ordered !== 'nothing') till.sell(till.orderId, ordered, 9800);
    if (isRefused) {
      authorize.mockResolvedValueOnce(null);
      await checkout.armDiscard();
    }
    till.press();
    expect(onPrebillDiscard.mock.calls).toEqual([[signer]]);
  },
);
