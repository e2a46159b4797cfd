import { expect, it } from 'vitest';
import type { ReceiptWireLine } from '../../domain/payments/allocation/receipt-line';
import { downloadCustomers } from '../../store/customers/customer-fixtures';
import type { LocalDb } from '../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { markPaymentRefused } from '../../store/payments/local-payment';
import { queuePayment, takePayment } from '../../store/payments/payment-fixtures';
import { allocateLocalPayment, type AllocationRequest } from './local-allocation';
import { buildLocalReceiptJob } from './local-receipt-job';

/** A pizza with a modifier for 10 euros at 10 %, and wine for 12.20 at 22 %. */
function openOrder(): LocalDb {
  const db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'pizza', { unitPriceCents: 900 });
  addItem(db, 'order', 'wine', { name: 'Vino', unitPriceCents: 1220, vatRateBasisPoints: 2200, sortIndex: 1 });
  addItem(db, 'order', 'basil', { name: 'Basilico', parentId: 'pizza', unitPriceCents: 100, sortIndex: 2 });
  addItem(db, 'order', 'removed', { status: 'deleted', sortIndex: 3 });
  return db;
}

const allocate = (db: LocalDb, facts: Partial<AllocationRequest> = {}) =>
  allocateLocalPayment(db, { orderId: 'order', mode: 'full', amountCents: 2220, remainingCents: 2220, ...facts });

const receiptedLine = (vatRate: number, grossCents: number) => ({ vatRate, grossCents }) as ReceiptWireLine;

it('lists the dishes of the whole bill, each with its modifiers', () => {
  expect(allocate(openOrder())).toMatchObject({
    ok: true,
    lines: [
      { description: 'Margherita', grossCents: 900, taxableCents: 818, vatCents: 82, groupRole: 'parent' },
      { description: 'Basilico', grossCents: 100, taxableCents: 91, vatCents: 9, groupRole: 'child' },
      { description: 'Vino', grossCents: 1220, taxableCents: 1000, vatCents: 220, sourceOrderItemId: null },
    ],
  });
});

it('goes on from what earlier receipts of this till have listed', () => {
  const db = openOrder();
  takePayment(db, 'earlier', { amountCents: 1000, lines: [receiptedLine(1000, 1000)] });
  takePayment(db, 'given up', { amountCents: 500 });
  queuePayment(db, 'given up', {}, 'discarded');
  expect(allocate(db, { amountCents: 1220, remainingCents: 1220 })).toMatchObject({
    ok: true,
    lines: [{ description: 'Pagamento', vatRate: 2200, grossCents: 1220 }],
  });
});

it('goes on after a guest has paid a dish at its full price on a discounted bill', () => {
  const db = openOrder();
  addItem(db, 'order', 'discount', { type: 'discount', unitPriceCents: -100 });
  takePayment(db, 'earlier', { amountCents: 1000, lines: [receiptedLine(1000, 1000)] });
  expect(allocate(db, { amountCents: 1120, remainingCents: 1120 })).toMatchObject({
    ok: true,
    lines: [{ vatRate: 2200, grossCents: 1120 }],
  });
});

const RESIDUAL_DIFFERS = 'il residuo per aliquota di questa cassa non coincide con quello del conto';
const items = (orderItemId: string, amountCents: number) => ({
  mode: 'items' as const,
  amountCents,
  items: [{ orderItemId, quantity: 1 }],
});

it.each<[string, Partial<AllocationRequest>, (db: LocalDb) => void]>([
  [RESIDUAL_DIFFERS, { remainingCents: 1220, amountCents: 1220 }, () => {}],
  [
    'un incasso precedente di questo conto non porta la sua ripartizione per aliquota',
    {},
    (db) => takePayment(db, 'earlier'),
  ],
  [
    'un incasso di questo conto è stato rifiutato dal server e aspetta una persona',
    {},
    (db) => {
      takePayment(db, 'earlier', { lines: [] });
      markPaymentRefused(db, 'earlier', 'order_not_open', 'command', '');
    },
  ],
  [
    "a un'aliquota di questo conto lo sconto supera il lordo: il totale e il residuo incassabile non coincidono",
    {},
    (db) => addItem(db, 'order', 'discount', { type: 'discount', unitPriceCents: -1500 }),
  ],
  ['una delle righe scelte non è più su questo conto', items('removed', 850), () => {}],
  ['una delle righe scelte non è più su questo conto', { mode: 'items' }, () => {}],
  ['le righe scelte non valgono più quanto è stato incassato', items('wine', 1000), () => {}],
  ["la ripartizione dell'incasso non è riuscita: amount_exceeds_residual", { amountCents: 3000 }, () => {}],
])('leaves the document to the cloud: %s', (reason, facts, happens) => {
  const db = openOrder();
  happens(db);
  expect(allocate(db, facts)).toEqual({ ok: false, reason });
});

it.each([
  [{ lotteryCode: 'ABCD1234' }, { lotteryCode: 'ABCD1234', customerFiscalId: null }],
  [{ lotteryCode: 'ABCD1234', amountCents: 99 }, { customerFiscalId: { type: 'vatNumber', value: '01234567890' } }],
  [{ customerId: 'lite' }, { customerFiscalId: null }],
])('a receipt names its lottery code or its customer: %o', (facts, document) => {
  const db = newTillDb();
  const vatNumber = 'IT01234567890';
  downloadCustomers(db, { id: 'rossi', vatNumber }, { id: 'lite', kind: 'lite', vatNumber });
  const payment = { paymentId: 'p', locationId: 'trattoria', amountCents: 100, method: 'card', at: 'now' } as const;
  const job = buildLocalReceiptJob(db, { ...payment, customerId: 'rossi', lotteryCode: null, ...facts }, []);
  if (!job.ok) throw new Error(job.reason);
  const { method, amountCents = 100 } = { ...payment, ...facts };
  expect(JSON.parse(job.entry.payload).document).toEqual({
    amountCents,
    method,
    emitterFiscalId: null,
    lines: [],
    ...document,
  });
});
