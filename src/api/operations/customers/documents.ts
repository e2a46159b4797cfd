import { type AnswerOf, type Fields, fieldsOf, listOf, number, orNull, text, textOrNull, value } from '../../fields-of';
import type { PaymentMethod, ReceiptKind, SalesChannel } from '../../schema-enums';
import { graphql } from '../../graphql-executor';
import { operation } from '../../operation';
import type { ServerReceipt } from '../payments/receipts';

// Receipts and invoices live in the cloud alone: a till asks for them when somebody looks at them.

interface OfPayment {
  paymentId: string;
  locationId: string;
}

interface ById {
  id: string;
  locationId: string;
}

/** Documents of another kind come as their `__typename` alone. */
type FiscalDocuments<Receipt> = {
  fiscalDocuments: (({ __typename: 'Receipt' } & Receipt) | { __typename: 'Invoice' })[];
};

export const receiptsAmong = <Receipt>({ fiscalDocuments }: FiscalDocuments<Receipt>): Receipt[] =>
  fiscalDocuments.filter((document) => document.__typename === 'Receipt');

const ofPayment = <Receipt extends Fields>(name: string, receipt: Receipt) =>
  graphql<FiscalDocuments<AnswerOf<Receipt>>, OfPayment>(`
    query ${name}($paymentId: ID!, $locationId: ID!) {
      fiscalDocuments(paymentId: $paymentId, locationId: $locationId) {
        __typename ... on Receipt { ${fieldsOf(receipt)} }
      }
    }
  `);

const ORDER_PAYMENT = { id: text, method: value<PaymentMethod>(), amountCents: number, status: text, createdAt: text };
export interface OrderPayment extends AnswerOf<typeof ORDER_PAYMENT> {}

export const PosOrderPaymentsDocument = operation<{ orderId: string; locationId: string }>(
  'query PosOrderPayments($orderId: ID!, $locationId: ID!)',
)({ orderPayments: listOf({ $: 'orderId: $orderId, locationId: $locationId', ...ORDER_PAYMENT }) });

const PAYMENT_RECEIPT = {
  id: text,
  kind: value<ReceiptKind>(),
  provider: text,
  status: text,
  voidedAt: textOrNull,
  issuedAt: textOrNull,
  fiscalNumber: textOrNull,
  zRepNumber: textOrNull,
};
export interface PaymentReceipt extends AnswerOf<typeof PAYMENT_RECEIPT> {}

export const PosPaymentReceiptsDocument = ofPayment('PosPaymentReceipts', PAYMENT_RECEIPT);

/** Asked before anybody looks for a document on paper. */
export const PosReceiptServerStateDocument = ofPayment('PosReceiptServerState', {
  kind: value<ReceiptKind>(),
  status: value<ServerReceipt['status']>(),
  fiscalNumber: textOrNull,
  zRepNumber: textOrNull,
  fiscalDate: textOrNull,
  printerSerial: textOrNull,
});

export const PosVoidPhysicalReceiptDocument = operation<OfPayment>(
  'mutation PosVoidPhysicalReceipt($paymentId: ID!, $locationId: ID!)',
)({
  voidPhysicalReceipt: {
    $: 'paymentId: $paymentId, locationId: $locationId',
    id: text,
    kind: value<ReceiptKind>(),
    status: text,
  },
});

const DOCUMENT_RECEIPT = {
  id: text,
  kind: value<ReceiptKind>(),
  status: text,
  orderId: textOrNull,
  amountCents: number,
  createdAt: text,
  issuedAt: textOrNull,
  voidedAt: textOrNull,
  documentNumber: textOrNull,
  fiscalNumber: textOrNull,
  zRepNumber: textOrNull,
};
export interface DocumentReceipt extends AnswerOf<typeof DOCUMENT_RECEIPT> {}

export const PosDocumentReceiptDocument = ofPayment('PosDocumentReceipt', DOCUMENT_RECEIPT);

const INVOICE_CUSTOMER = { companyName: textOrNull, firstName: textOrNull, lastName: textOrNull };
export interface InvoiceCustomer extends AnswerOf<typeof INVOICE_CUSTOMER> {}

export const INVOICE_NODE = {
  id: text,
  customerId: textOrNull,
  customer: orNull(INVOICE_CUSTOMER),
  documentNumber: textOrNull,
  documentDate: textOrNull,
  sdiStatus: textOrNull,
  status: text,
  amountCents: number,
};
export interface InvoiceNode extends AnswerOf<typeof INVOICE_NODE> {}

const DOCUMENT_INVOICE = {
  ...INVOICE_NODE,
  orderId: textOrNull,
  lines: orNull(listOf({ id: text, position: number, description: text, quantity: number, grossCents: number })),
  totals: orNull({ documentTotalCents: number, vatTotalCents: number }),
};
export interface DocumentInvoice extends AnswerOf<typeof DOCUMENT_INVOICE> {}

export const PosDocumentInvoiceDocument = operation<ById>('query PosDocumentInvoice($id: ID!, $locationId: ID!)')({
  invoice: orNull({ $: 'id: $id, locationId: $locationId', ...DOCUMENT_INVOICE }),
});

/** The order that a document belongs to, with what only the cloud works out. */
const DOCUMENT_ORDER = {
  id: text,
  channel: value<SalesChannel>(),
  tableId: textOrNull,
  status: text,
  customerId: textOrNull,
  customerName: textOrNull,
  totalCents: number,
  /** Whole percent. */
  vatBreakdown: listOf({ vatRate: number, vatCents: number }),
  payments: listOf({ id: text, method: value<PaymentMethod>(), status: text }),
  items: listOf({
    id: text,
    parentOrderItemId: textOrNull,
    type: text,
    status: text,
    name: text,
    note: textOrNull,
    quantity: number,
    lineTotalCents: number,
    modifiers: listOf({ id: text, name: text }),
  }),
};
export interface DocumentOrder extends AnswerOf<typeof DOCUMENT_ORDER> {}

export const PosDocumentOrderDocument = operation<ById>('query PosDocumentOrder($id: ID!, $locationId: ID!)')({
  order: orNull({ $: 'id: $id, locationId: $locationId', ...DOCUMENT_ORDER }),
});
