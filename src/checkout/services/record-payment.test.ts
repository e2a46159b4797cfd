import { beforeEach, expect, it, vi } from 'vitest';
import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';
import type { PrintReceiptPayload } from '../../domain/payments/receipt-job/payload';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import { readTerminals } from '../../store/catalogue/readers/tills';
import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';
import { upsertLocalCustomerFields } from '../../store/customers/customers';
import { orderTotals } from '../../store/orders/order-totals';
import { readOrder } from '../../store/orders/work-order';
import { readLocalPayment } from '../../store/payments/local-payment';
import { queuedKinds } from '../../sync/gestures/gesture-fixtures';
import { adoptServerCustomerId } from '../../sync/cloud-ids/customer-id-adoption';
import { rememberCustomerRename } from '../../sync/cloud-ids/customer-renames';
import { adoptServerOrderId } from '../../sync/cloud-ids/order-id-adoption';
import { openCheckout } from './checkout-fixture';

beforeEach(() => void vi.spyOn(log, 'info').mockReturnValue());

it('takes a payment once, however often it is recorded', async () => {
  const { db, services, request, receipts, copies, drawer, ...till } = await openCheckout();
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 500);
  const payment = request(orderId);
  services.recordPayment(payment);
  services.recordPayment(payment);
  expect(queuedKinds(db, orderId)).toEqual(['createOrder', 'addFreeOrderItem', 'recordPayment', 'closeOrder']);
  expect([drawer.openings, receipts.length, copies.length]).toEqual([1, 1, 1]);
});

it('reports no error once the money is written, whatever fails then', async () => {
  const errors = vi.spyOn(log, 'error').mockReturnValue();
  const fails = () => {
    throw new Error('broken');
  };
  const printing = { emitReceipt: fails, printCopy: fails, copyRoute: fails, noteSkippedPreBill: fails };
  const { db, services, request, ...till } = await openCheckout({ openCashDrawer: fails, printing });
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 500);
  services.recordPayment(request(orderId));
  expect(readOrder(db, orderId)?.status).toBe('closed');
  expect(errors).toHaveBeenCalledTimes(3);
});

it('writes all of a payment or nothing, and then says so', async () => {
  const { db, services, request, receipts, copies, drawer, ...till } = await openCheckout();
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 500);
  const payment = request(orderId);
  db.exec(`CREATE TRIGGER full_disk BEFORE INSERT ON outbox_command BEGIN SELECT RAISE(ABORT, 'disk full'); END`);
  expect(() => services.recordPayment(payment)).toThrow('disk full');
  expect(readLocalPayment(db, payment.input.idempotencyKey)).toBeNull();
  expect([drawer.openings, receipts.length, copies.length]).toEqual([0, 0, 0]);
});

it('stores no payment whose receipt the disk won’t have', async () => {
  const full = () => {
    throw new DiskError('database or disk is full');
  };
  const { db, services, request, ...till } = await openCheckout({ printing: { emitReceipt: full } });
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 500);
  const payment = request(orderId);
  expect(() => services.recordPayment(payment)).toThrow(DiskError);
  expect([readLocalPayment(db, payment.input.idempotencyKey), readOrder(db, orderId)?.status]).toEqual([null, 'open']);
});

it('pays the order that the cloud has renamed since the checkout opened', async () => {
  const { db, services, request, ...till } = await openCheckout();
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 500);
  const payment = request(orderId);
  db.transaction(() => adoptServerOrderId(db, orderId, 'renamed'));
  services.recordPayment(payment);
  expect(services.remainingCents(orderId, 500)).toBe(0);
  expect(readOrder(db, 'renamed')?.status).toBe('closed');
  expect(queuedKinds(db, 'renamed')).toContain('recordPayment');
});

it('names the customer whom the cloud has renamed while the card was charged', async () => {
  const { db, services, request, receipts, ...till } = await openCheckout();
  const fields = { vatNumber: 'IT01234567890' };
  upsertLocalCustomerFields(db, { id: 'typed here', locationId: 'porto', origin: 'device', kind: 'fiscal', fields });
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 500);
  const payment = request(orderId, { method: 'card', customerId: 'typed here', customerKind: 'fiscal' });
  db.transaction(() => adoptServerCustomerId(db, 'typed here', 'known'));
  rememberCustomerRename('typed here', 'known');
  services.recordPayment(payment);
  const { document } = JSON.parse(receipts[0]!.payload) as PrintReceiptPayload;
  expect(document.customerFiscalId).toEqual({ type: 'vatNumber', value: '01234567890' });
});

it('prints what a card has paid for when somebody has ordered more since it was charged', async () => {
  const { db, services, request, receipts, ...till } = await openCheckout();
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 1000);
  const payment = request(orderId, { method: 'card' });
  till.sell(orderId, 'Vino', 500, 2200);
  services.recordPayment(payment);
  const lines = readLocalPayment(db, payment.input.idempotencyKey)!.lines!;
  expect(lines.map(({ vatRate, grossCents }) => [vatRate, grossCents])).toEqual([
    [1000, 667],
    [2200, 333],
  ]);
  expect(receipts).toHaveLength(1);
  expect(services.remainingCents(orderId, orderTotals(db, orderId).totalCents)).toBe(500);
  expect(readOrder(db, orderId)?.status).toBe('open');
});

it('prints the receipt of a guest whose neighbour has paid with an invoice', async () => {
  const { services, request, receipts, ...till } = await openCheckout();
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 1000);
  till.sell(orderId, 'Vino', 500, 2200);
  const invoice = { emissionType: 'invoice', customerId: 'rossi', customerKind: 'fiscal' } as const;
  services.recordPayment(request(orderId, { ...invoice, mode: 'custom', amountInput: '6' }));
  const rest = request(orderId);
  services.recordPayment(rest);
  expect(receipts.map(({ id, amountCents }) => [id, amountCents])).toEqual([[rest.input.idempotencyKey, 900]]);
});

it.each<[PaymentMethod, autoOpenDrawer: boolean, openings: number, onCopy: true | undefined]>([
  ['cash', true, 1, true],
  ['checks', true, 1, true],
  ['card', true, 0, undefined],
  // The copy's printer may still have a drawer of its own.
  ['cash', false, 0, true],
])(
  'opens the drawer for %s on a till that opens it by itself (%s)',
  async (method, autoOpenDrawer, openings, onCopy) => {
    const { db, services, request, copies, drawer, ...till } = await openCheckout();
    const terminals = readTerminals(db, 'porto').map((terminal) => ({ ...terminal, autoOpenDrawer }));
    replaceCatalog(
      db,
      'terminal',
      'porto',
      terminals.map((payload) => ({ id: payload.id, payload })),
      '',
    );
    const orderId = till.open();
    till.sell(orderId, 'Focaccia', 500);
    services.recordPayment(request(orderId, { method }));
    expect(drawer.openings).toBe(openings);
    expect(copies[0]!.cashDrawer).toBe(onCopy);
  },
);

it('ends a bill together with its payment, should the app end right after', async () => {
  const { db, services, request, ...till } = await openCheckout();
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 500);
  const payment = request(orderId, { method: 'fatturaASeguire', customerId: 'rossi', customerKind: 'fiscal' });
  const { transaction } = db;
  let depth = 0;
  let hasEnded = false;
  vi.spyOn(db, 'transaction').mockImplementation((body) => {
    if (hasEnded) throw new Error('the app has ended');
    depth += 1;
    const result = transaction(body);
    hasEnded = (depth -= 1) === 0;
    return result;
  });
  services.recordPayment(payment);
  expect(readOrder(db, orderId)?.status).toBe('closed');
});
