import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import type { SkippedPreBillCause } from '../../print/pre-bills/pre-bill-alert';
import type { CopyRoute } from '../../print/sheets/copy-route';
import { copyPayloadOf } from '../../printers/copies/copy-payload';
import type { CourtesyCopyRequest } from '../../printers/copies/copy-request';
import { total } from '../../printers/copies/layout/copy-layout';
import { preBill } from '../../printers/copies/layout/receipt-copy';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import { readCustomers } from '../../store/catalogue/readers/customers';
import { readProducts } from '../../store/catalogue/readers/products';
import { syncCustomers } from '../../store/catalogue/syncs/sync-customers';
import { doApplyDiscount } from '../../sync/gestures/discounts/apply-discount';
import { doAddOrderItem } from '../../sync/gestures/lines/add-item';
import { openCheckout } from './checkout-fixture';
import type { CheckoutPrinting } from './checkout-printing';

beforeEach(() => void vi.spyOn(log, 'info').mockReturnValue());

it('shows the guest the order, identical dishes together and discounts last', async () => {
  const { db, services, copies, ...till } = await openCheckout();
  const products = readProducts(db, 'porto').map((product) =>
    product.id === 'margherita' ? { ...product, internalName: ' Marghe ' } : product,
  );
  replaceCatalog(
    db,
    'product',
    'porto',
    products.map((payload) => ({ id: payload.id, payload })),
    '',
  );
  const orderId = till.open();
  const pizza = { orderId, productId: 'margherita', unitPriceCents: 800, vatRateBasisPoints: 1000, quantity: 1 };
  const basil = { optionId: 'o', productId: 'basil', name: 'Basilico', unitPriceCents: 50, vatRateBasisPoints: 1000 };
  doAddOrderItem(db, { ...pizza, name: 'Margherita', modifiers: [basil] });
  doAddOrderItem(db, { ...pizza, name: 'Pizza di Ada', modifiers: [basil] });
  doAddOrderItem(db, { ...pizza, name: 'Margherita', quantity: 2, modifiers: [basil] });
  till.sell(orderId, 'Vino', 1220, 2200);
  doApplyDiscount(db, { orderId, percentBasisPoints: 1000 });

  services.printPreBill(orderId);
  expect(copies).toMatchObject([
    {
      kind: 'prebill',
      locationName: 'Porto Antico',
      terminalName: 'Cassa sala',
      totalCents: 4158,
      vatCents: 278 + 198,
      lines: [
        { description: 'Marghe', quantity: 3, grossCents: 2550, vatRate: 1000 },
        { description: 'Pizza di Ada', quantity: 1, grossCents: 850, vatRate: 1000 },
        { description: 'Vino', quantity: 1, grossCents: 1220, vatRate: 2200 },
        { description: 'Sconto', quantity: 1, grossCents: -462 },
      ],
    },
  ]);
});

it('asks on the pre-bill only for what is still to be paid', async () => {
  const { services, request, copies, ...till } = await openCheckout();
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 1100);
  services.printPreBill(orderId);
  services.recordPayment(request(orderId, { mode: 'custom', amountInput: '4,40' }));
  services.printPreBill(orderId);
  const invoiced = { method: 'fatturaASeguire', customerId: 'cliente-1', customerKind: 'fiscal' } as const;
  services.recordPayment(request(orderId, { ...invoiced, mode: 'custom', amountInput: '5' }));
  services.printPreBill(orderId);
  const sums = (copy: CourtesyCopyRequest) =>
    preBill(copyPayloadOf(copy), 32).filter((item) => /TOTALE|PAGA/.test(JSON.stringify(item)));
  expect(copies.filter(({ kind }) => kind === 'prebill').map(sums)).toEqual([
    [total('TOTALE', 1100)],
    [total('TOTALE', 1100), total('GIÀ PAGATO', 440), total('DA PAGARE', 660)],
    [total('TOTALE', 1100), total('GIÀ PAGATO', 440), total('DA PAGARE', 160)],
  ]);
});

it('says on the copy of a payment what it paid for', async () => {
  const { services, request, copies, ...till } = await openCheckout();
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 1100);
  services.recordPayment(request(orderId, { mode: 'custom', amountInput: '4,40' }));
  services.recordPayment(request(orderId));
  const whole = till.open();
  till.sell(whole, 'Vino', 1220, 2200);
  services.recordPayment(request(whole));
  expect(copies.map(({ lines, vatCents }) => [lines[0]!.description, lines[0]!.grossCents, vatCents])).toEqual([
    ['Pagamento parziale', 440, 40],
    ['Pagamento', 660, 60],
    ['Vino', 1220, 220],
  ]);
});

async function openForCustomer(printing?: Partial<CheckoutPrinting>) {
  const checkout = await openCheckout({ printing });
  await syncCustomers(checkout.executor, checkout.db, 'porto');
  const { id: customerId, fiscalCode } = readCustomers(checkout.db, 'porto').find(({ kind }) => kind === 'fiscal')!;
  const orderId = checkout.open();
  checkout.sell(orderId, 'Focaccia', 1100);
  return { ...checkout, orderId, fiscalCode, customer: { customerId, customerKind: 'fiscal' as const } };
}

it('puts the VAT of every line and the customer on the copy of an invoice', async () => {
  const { services, request, copies, receipts, orderId, customer, fiscalCode } = await openForCustomer();
  services.recordPayment(request(orderId, { ...customer, emissionType: 'invoice' }));
  const line = { description: 'Focaccia', grossCents: 1100, taxableCents: 1000, vatCents: 100 };
  expect(copies).toMatchObject([{ kind: 'invoice_copy', invoiceLines: [line], customer: { fiscalCode } }]);
  expect(receipts).toEqual([]);
});

const noRoute = (missing: 'department' | 'printer' | null): CopyRoute => ({ ok: false, reason: 'manca', missing });

it.each<[Partial<CheckoutPrinting>, SkippedPreBillCause[]]>([
  [{}, []],
  [{ copyRoute: () => noRoute('department') }, ['no_department']],
  [{ copyRoute: () => noRoute('printer') }, ['no_printer']],
  [{ copyRoute: () => noRoute(null) }, ['not_ready']],
])('tells when the pre-bill of a delivery note does not come out (%#)', async (printing, causes) => {
  const isMissing = causes.length > 0;
  const { services, request, copies, receipts, skippedPreBills, orderId, customer } = await openForCustomer({
    ...printing,
    ...(isMissing && { printCopy: () => ({ status: 'skipped', reason: 'manca' }) }),
  });
  services.recordPayment(request(orderId, { ...customer, method: 'fatturaASeguire' }, { deliveryNote: true }));
  expect(skippedPreBills).toEqual(causes);
  expect(receipts).toEqual([]);
  if (!isMissing) expect(copies).toMatchObject([{ kind: 'prebill', deliveryNote: true, totalCents: 1100 }]);
});

it('says why a pre-bill was not printed', async () => {
  const { services, ...till } = await openCheckout({
    printing: { printCopy: () => ({ status: 'skipped', reason: 'manca la carta' }) },
  });
  expect(() => services.printPreBill(till.open())).toThrow('Il preconto non è stato stampato: manca la carta.');
});
