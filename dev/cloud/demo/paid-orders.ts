/*
 * Expands a short list of past orders into the records they would have left behind: an order with
 * one line, its payments, a receipt for each payment, and an entry for each invoice still to be
 * written. paidOrdersOf is the single entry point and fills five lists in one pass. The ids build
 * on one another, from order to payment to receipt, so the records can be matched across lists.
 * Times are counted back from the given now.
 */
import type { InvoiceToFollowRecord } from '../documents/records';
import { linesOfAmount } from '../orders/payments/payment-lines';
import type { OrderLineRecord, OrderRecord, PaymentRecord, ReceiptRecord } from '../orders/records';
import { WITHOUT_GUEST } from '../orders/without-guest';

const DAY = 24 * 60 * 60 * 1000;

/**
 * Payments of a paid order should add up to quantity times priceCents, as in 4 * 1200 = 4800.
 * Nothing here checks it. An order that was not paid has an empty list, and therefore no receipts.
 */
interface PastOrder {
  /** Absent, it was paid. */
  status?: 'canceled' | 'discarded';
  daysAgo: number;
  table: string;
  dish: string;
  quantity: number;
  priceCents: number;
  /** By payment, in cents. */
  payments: readonly (readonly [PaymentRecord['method'], number])[];
  /**
   * Required when a payment is fatturaASeguire, because the invoice entry needs somebody to
   * address.
   */
  customerId?: string;
}

const ORDERS: readonly PastOrder[] = [
  // Two friends, each with a receipt for their half.
  {
    daysAgo: 1,
    table: '4',
    dish: 'Fritto misto',
    quantity: 2,
    priceCents: 1800,
    payments: [
      ['cash', 1800],
      ['card', 1800],
    ],
  },
  // The lawyers have lunch here, and one invoice a month.
  {
    daysAgo: 2,
    table: '2',
    dish: 'Trofie al pesto',
    quantity: 4,
    priceCents: 1200,
    payments: [['fatturaASeguire', 4800]],
    customerId: 'cliente-13',
  },
  {
    daysAgo: 9,
    table: '2',
    dish: 'Trofie al pesto',
    quantity: 3,
    priceCents: 1200,
    payments: [['fatturaASeguire', 3600]],
    customerId: 'cliente-13',
  },
  // They had mistaken the day, and left.
  { status: 'canceled', daysAgo: 1, table: '7', dish: 'Acqua naturale', quantity: 1, priceCents: 250, payments: [] },
  // Rung up to try something out.
  { status: 'discarded', daysAgo: 1, table: '3', dish: 'Caffè', quantity: 2, priceCents: 130, payments: [] },
  { status: 'discarded', daysAgo: 3, table: 'V2', dish: 'Fritto misto', quantity: 1, priceCents: 1800, payments: [] },
];

/**
 * What guests had in the last days, with their receipts and with the invoices that are still to be written; and what came to
 * nothing.
 */
export function paidOrdersOf(locationId: string, now: number) {
  const orders: OrderRecord[] = [];
  const orderLines: OrderLineRecord[] = [];
  const payments: PaymentRecord[] = [];
  const receipts: ReceiptRecord[] = [];
  const invoicesToFollow: InvoiceToFollowRecord[] = [];

  for (const [index, past] of ORDERS.entries()) {
    // After the named fields are taken out, payments is all that paid still holds. A missing
    // status becomes closed.
    const { status = 'closed', daysAgo, table, dish, quantity, priceCents, customerId = null, ...paid } = past;
    const id = `${locationId}-pagato-${index + 1}`;
    const createdAt = new Date(now - daysAgo * DAY).toISOString();
    const line = lineOf(id, dish, quantity, priceCents);
    orderLines.push(line);
    // The table id is built the way the rooms build theirs, in lower case: V2 at porto gives
    // porto-tavolo-v2.
    orders.push({
      ...LUNCH,
      id,
      locationId,
      status,
      customerId,
      createdAt,
      updatedAt: createdAt,
      displayNumber: `${index + 1}`,
      tableId: `${locationId}-tavolo-${table.toLowerCase()}`,
    });

    for (const [place, [method, amountCents]] of paid.payments.entries()) {
      const paymentId = `${id}-${place + 1}`;
      const isToFollow = method === 'fatturaASeguire';
      // Gathered before the new payment is pushed, so it holds the order's previous payments and
      // not this one. For the two friends it is empty the first time and holds the 1800 in cash
      // the second time, which lets the lines be worked out against what was already paid.
      const earlier = payments.filter(({ orderId }) => orderId === id);
      payments.push({
        id: paymentId,
        orderId: id,
        locationId,
        idempotencyKey: paymentId,
        mode: paid.payments.length > 1 ? 'custom' : 'full',
        status: isToFollow ? 'deferred' : 'completed',
        method,
        emissionType: 'receipt',
        amountCents,
        splitParts: null,
        partsCovered: null,
        createdAt,
        lines: linesOfAmount(amountCents, [line], earlier),
      });
      // The length is read before the push, so numbers start at 100 and run on across orders: the
      // friends get 100 and 101, the lawyers 102 and 103. Payments to be invoiced later get a
      // receipt too.
      receipts.push(receiptOf(paymentId, locationId, createdAt, 100 + receipts.length));
      if (isToFollow) {
        // Shares its id with the payment; invoiceId stays null as long as no invoice has been
        // written.
        invoicesToFollow.push({
          id: paymentId,
          locationId,
          customerId: customerId!,
          deliveryNote: false,
          invoiceId: null,
        });
      }
    }
  }
  return { orders, orderLines, payments, receipts, invoicesToFollow };
}

const LUNCH = {
  ...WITHOUT_GUEST,
  channel: 'dine_in',
  origin: 'staff',
  people: 2,
  note: null,
} as const;

/**
 * An order has this one line, so an id derived from the order alone is unique. The name is copied
 * in and productId left null: the line refers to no product of the catalogue.
 */
const lineOf = (orderId: string, name: string, quantity: number, unitPriceCents: number): OrderLineRecord => ({
  id: `${orderId}-piatto`,
  orderId,
  parentOrderItemId: null,
  type: 'standard',
  status: 'fired',
  productId: null,
  name,
  note: null,
  unitPriceCents,
  quantity,
  vatBasisPoints: 1000,
  sortOrder: 0,
  coursePrintedAt: null,
  discountId: null,
});

/**
 * A payment has one receipt, so both use the same id. The fiscal date is the UTC day turned round
 * without separators: 2025-03-09 becomes 09032025.
 */
const receiptOf = (paymentId: string, locationId: string, issuedAt: string, number: number): ReceiptRecord => ({
  id: paymentId,
  paymentId,
  locationId,
  kind: 'sale',
  status: 'issued',
  provider: 'physical_printer',
  terminalId: `${locationId}-cassa-1`,
  issuedAt,
  numbers: {
    fiscalNumber: String(number),
    zRepNumber: '479',
    fiscalDate: issuedAt.slice(0, 10).split('-').toReversed().join(''),
    printerSerial: '99MEX012345',
  },
  printerFailure: null,
  digitalCopyUrl: null,
});
