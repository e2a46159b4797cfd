/*
 * Sells the same dishes through every path and checks that names and cents agree on the checkout,
 * the pre-bill, the receipt, the printers' output, the invoice and in the cloud. One till and one
 * set of printer machines serve all the cases, so each case opens its own two orders: one pays for
 * a single piece by receipt, the other is invoiced whole. Papers are read as the last entry of
 * shared lists, so each must be checked before the next one is made.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { MACHINES, type Machine } from '../../../dev/soak/fiscal/machines';
import { orderItemVatRateToBasisPoints } from '../../domain/money/vat-basis-points';
import { priceOfDish } from '../../domain/order-lines/dish-price';
import type { PrintReceiptPayload } from '../../domain/payments/receipt-job/payload';
import { log } from '../../platform/log';
import type { CourtesyCopyRequest } from '../../printers/copies/copy-request';
import { networkPrinter } from '../../printers/fiscal/config-fixture';
import { createFiscalAdapter } from '../../printers/fiscal/create-adapter';
import { buildReceiptDocument } from '../../printers/fiscal/documents/receipt-document';
import type { FiscalVendor } from '../../printers/fiscal/printer-config';
import { fractionsInDigits } from '../../printers/fractions-in-digits';
import { syncCatalog } from '../../store/catalogue/download/sync-catalog';
import { openTillDb } from '../../store/db/open-till';
import { readProducts } from '../../store/catalogue/readers/products';
import { syncCustomers } from '../../store/catalogue/syncs/sync-customers';
import { doAddOrderItem } from '../../sync/gestures/lines/add-item';
import { doUpdateItemPrice } from '../../sync/gestures/prices/update-price';
import { Checkout } from '../dialog/checkout';
import { openCheckout } from './checkout-fixture';

/**
 * The cents may be negative, for an option that makes the dish cheaper.
 */
type Line = [name: string, cents: number];

interface Sale {
  product: string;
  /**
   * Spelled as in the catalogue, since the options are looked up by name.
   */
  options?: readonly string[];
  /** Typed at the till. */
  priceCents?: number;
  /**
   * One when left out. The piece and its lines are stated for a single piece, and the test
   * multiplies them.
   */
  quantity?: number;
  /** A piece, as the guest reads it on the pre-bill. */
  piece: Line;
  /** The same piece where each price has its line. */
  lines?: readonly Line[];
}

const COMPANY = 'cliente-13';
/**
 * In basis points, like the rates on the lines.
 */
const TEN_PERCENT = 1000;
/**
 * An option that takes money off; the setup adds it to the catalogue.
 */
const SMALL_BASE = { name: 'Base piccola', priceCents: -150 };

/**
 * A piece is the sum of its lines: 750 for the Margherita and 100 for the olives make 850, while
 * an option without a price gets no line. When the dish itself is set to 0, a priced option
 * carries its name: "Margherita Funghi" at 150 plus olives at 100 make 250.
 */
const SALES: readonly Sale[] = [
  { product: 'Tiramisù', piece: ['Tiramisù', 600] },
  { product: 'Bianco della casa ¼', quantity: 2, piece: ['Bianco della casa ¼', 350] },
  { product: 'Birra alla spina', options: ['Media'], quantity: 3, piece: ['Birra alla spina Media', 550] },
  { product: 'Tagliata di manzo', options: ['Al sangue'], piece: ['Tagliata di manzo', 2100] },
  {
    product: 'Margherita',
    options: ['Olive', 'Senza basilico'],
    quantity: 2,
    piece: ['Margherita', 850],
    lines: [
      ['Margherita', 750],
      ['Olive', 100],
    ],
  },
  {
    product: 'Margherita',
    options: [SMALL_BASE.name],
    piece: ['Margherita', 600],
    lines: [
      ['Margherita', 750],
      ['Base piccola', -150],
    ],
  },
  { product: 'Margherita', options: ['Olive'], priceCents: 0, piece: ['Margherita Olive', 100] },
  {
    product: 'Margherita',
    options: ['Olive', 'Funghi'],
    priceCents: 0,
    piece: ['Margherita Funghi', 250],
    lines: [
      ['Margherita Funghi', 150],
      ['Olive', 100],
    ],
  },
];

let till: Awaited<ReturnType<typeof openCheckout>>;
let machines: [name: string, machine: Machine][];

beforeAll(async () => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  till = await openCheckout();
  const { db, executor, cloud } = till;
  const { modifierGroups } = cloud.state;
  const extras = modifierGroups.get('aggiunte')!;
  const [olives] = extras.options;
  // The new option is a copy of the first extra with another id, name and price, so its remaining
  // fields are filled as the catalogue expects.
  const price = { ...olives!.price, priceCents: SMALL_BASE.priceCents };
  const smallBase = { ...olives!, id: 'base-piccola', name: SMALL_BASE.name, price };
  modifierGroups.put({ ...extras, options: [...extras.options, smallBase] });
  // The download must follow the change to the cloud's groups, or the till would not know the
  // cheaper base.
  await syncCatalog(executor, db, 'porto');
  await syncCustomers(executor, db, 'porto');
  const started = Object.entries(MACHINES).map(async ([name, start]): Promise<[string, Machine]> => [
    name,
    await start({ now: Date.now }),
  ]);
  machines = await Promise.all(started);
});
afterAll(() => Promise.all(machines.map(([, machine]) => machine.stop())));

function sell(orderId: string, { product: name, options = [], priceCents, quantity = 1 }: Sale): void {
  const product = readProducts(till.db, 'porto').find((one) => one.name === name)!;
  // Searches all the groups of the product, so the options come in catalogue order, not in that of
  // the sale.
  const chosen = product.modifierGroups
    .flatMap((group) => group.options)
    .filter((option) => options.includes(option.name))
    .map((option) => ({
      optionId: option.id,
      productId: option.productId!,
      name: option.name,
      unitPriceCents: option.priceCents,
      vatRateBasisPoints: orderItemVatRateToBasisPoints(option.vatRatePercent),
    }));
  // A misspelled option, or a name that stands in two groups, fails here rather than selling
  // another dish.
  expect(chosen).toHaveLength(options.length);
  const own = { unitPriceCents: product.priceCents!, vatRateBasisPoints: TEN_PERCENT };
  const itemId = doAddOrderItem(till.db, {
    orderId,
    productId: product.id,
    name,
    quantity,
    modifiers: chosen,
    ...priceOfDish(product, chosen, own),
  });
  // The price is changed on the line already added. Zero is a real price here, hence the
  // comparison with undefined.
  if (priceCents !== undefined) doUpdateItemPrice(till.db, itemId, priceCents);
}

/** An order with the sale and something else, and its checkout. */
function order(sale: Sale) {
  const orderId = till.open();
  // The sale goes in before the focaccia, because payForPiece takes the first dish that the
  // checkout lists.
  sell(orderId, sale);
  till.sell(orderId, 'Focaccia', 500);
  return { orderId, checkout: checkoutOf(orderId) };
}

function checkoutOf(orderId: string): Checkout {
  const { db, services } = till;
  // The checkout wants these callbacks, but nothing in these tests depends on them.
  const register = { onClose() {}, onChanged() {}, onPrebillDiscard() {} };
  return new Checkout({ orderId, quick: null }, { db, locationId: 'porto', services, ...register });
}

/** Pays for one piece of the sale, picked from what the checkout lists. */
function payForPiece(checkout: Checkout): void {
  const { dish } = checkout.view().bill.dishes[0]!;
  checkout.editAmount(() => ({ mode: 'items', items: [{ orderItemId: dish.id, quantity: 1 }] }));
  // The view is read again after the edit, so that what is confirmed is the amount for the one
  // piece.
  const seen = checkout.view();
  expect(seen.reason).toBeNull();
  checkout.confirm(seen);
}

interface Priced {
  description: string;
  grossCents: number;
  vatRate?: number;
}

const atTenPercent = (lines: readonly Line[]) => lines.map(([name, cents]) => [name, cents, TEN_PERCENT]);
/**
 * Brings lines from different papers into the same triples as atTenPercent. A line without a rate
 * yields undefined and so fails the comparison.
 */
const told = (lines: readonly Priced[]) =>
  lines.map(({ description, grossCents, vatRate }) => [description, grossCents, vatRate]);
const paymentsOf = (orderId: string) => till.cloud.state.payments.where('orderId', orderId);
const lastCopy = (): CourtesyCopyRequest => till.copies.at(-1)!;

/** The receipt as it comes out of a printer that has a department for 10 % and for nothing else. */
async function printed([name, machine]: [string, Machine], payload: string): Promise<Line[]> {
  const built = buildReceiptDocument((JSON.parse(payload) as PrintReceiptPayload).document, {
    vatMapping: new Map([[TEN_PERCENT, 1]]),
    defaultVatRateCode: null,
  });
  if (!built.ok) throw new Error(built.reason);
  // A machine with a serial link is driven as an internal printer under the vendor "custom"; for
  // the others their key in MACHINES is the vendor, and they are reached over the network.
  const isInternal = machine.serialLink !== undefined;
  const vendor = (isInternal ? 'custom' : name) as FiscalVendor;
  const connection = isInternal ? 'internal' : 'network';
  const adapter = createFiscalAdapter(vendor, connection, {
    db: openTillDb(':memory:'),
    createSerialLink: machine.serialLink!,
  });
  await adapter.connect(networkPrinter({ id: name, vendor, connection, port: machine.record.port ?? null }));
  expect(await adapter.printReceipt(built.document)).toMatchObject({ success: true });
  await adapter.disconnect();
  const { items, discounts } = machine.memory.documents.at(-1)!.receipt;
  // The machine keeps discounts apart and as positive amounts. They are put after the items with
  // their sign turned, so 150 taken off reads as -150, as in the sale's lines.
  return [
    ...items.map(({ description, amountCents }): Line => [description, amountCents]),
    ...discounts.map(({ description, amountCents }): Line => [description, -amountCents]),
  ];
}

/** Some printers have no accents, and one has its own word for whatever is taken off. */
const inPlainLetters = (lines: readonly Line[]) =>
  lines.map(([name, cents]) => [
    cents < 0 ? 'Sconto' : fractionsInDigits(name).normalize('NFD').replace(/\p{M}/gu, ''),
    cents,
  ]);

it.each(SALES)('$product $options at $priceCents is "$piece" on every paper', async (sale) => {
  // A sale that states no lines is expected as one line, the piece itself.
  const { piece, lines = [piece], quantity = 1 } = sale;
  const [name, pieceCents] = piece;
  const rest: Line = ['Focaccia', 500];
  // For instance, 3 beers at 550 are expected as one line of 1650.
  const allOf = (some: readonly Line[]) => some.map(([one, cents]): Line => [one, cents * quantity]);

  const shared = order(sale);
  const { bill } = shared.checkout.view();
  expect(bill.dishes.map(({ dish, available }) => [dish.name, dish.unitPriceCents, available])).toEqual([
    [name, pieceCents, quantity],
    ['Focaccia', 500, 1],
  ]);
  till.services.printPreBill(shared.orderId);
  // The pre-bill has one line per dish for its whole quantity, with the options included in the
  // price.
  expect(told(lastCopy().lines)).toEqual(atTenPercent([...allOf([piece]), rest]));

  payForPiece(shared.checkout);
  const byPiece = till.receipts.at(-1)!;
  // The receipt covers one piece only, and here each price has its own line.
  expect(told((JSON.parse(byPiece.payload) as PrintReceiptPayload).document.lines)).toEqual(atTenPercent(lines));
  for (const machine of machines) {
    // Every machine prints the same payload, and the machine's name is the message of a failure.
    expect(inPlainLetters(await printed(machine, byPiece.payload)), machine[0]).toEqual(inPlainLetters(lines));
  }
  // A new checkout is opened to see what the payment left on the order.
  const left = checkoutOf(shared.orderId).view().bill;
  expect(left.remainingCents).toBe(pieceCents * (quantity - 1) + 500);
  // Of 2 Margheritas at 850 one is left, so 850 + 500 = 1350 are due. A dish paid in full is no
  // longer listed, which leaves the focaccia alone.
  expect(left.dishes.map(({ available }) => available)).toEqual(quantity > 1 ? [quantity - 1, 1] : [1]);

  const invoiced = order(sale);
  invoiced.checkout.pickCustomer(COMPANY);
  invoiced.checkout.pickDocument('invoice');
  invoiced.checkout.confirm(invoiced.checkout.view());
  // Lines below zero go last and the others keep their order, as the sort is stable: 750, -150 and
  // 500 become 750, 500 and -150.
  const charged = [...allOf(lines), rest].sort(([, one], [, other]) => Number(one < 0) - Number(other < 0));
  expect(told(lastCopy().invoiceLines!)).toEqual(atTenPercent(charged));
  // The same copy also lists the dishes by piece, beside the invoice lines that have one price
  // each.
  expect(told(lastCopy().lines)).toEqual(atTenPercent([...allOf([piece]), rest]));

  // The cloud's payments and invoices can be compared only after the till has sent its work.
  expect(await till.send()).toBe(0);
  expect(paymentsOf(shared.orderId).map((payment) => told(payment.lines))).toEqual([atTenPercent(lines)]);
  const [invoice] = till.cloud.state.invoices.where('orderId', invoiced.orderId);
  expect(told(invoice!.lines)).toEqual(expect.arrayContaining(atTenPercent(charged)));
  // The check above ignores order and would let extra lines through; the length rules those out.
  expect(invoice!.lines).toHaveLength(charged.length);
});
