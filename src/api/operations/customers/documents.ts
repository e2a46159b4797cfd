import { fieldsOf, type Selection } from '../../fields-of';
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

const ofPayment = <Receipt>(name: string, receipt: Selection<Receipt>) =>
  graphql<FiscalDocuments<Receipt>, OfPayment>(`
    query ${name}($paymentId: ID!, $locationId: ID!) {
      fiscalDocuments(paymentId: $paymentId, locationId: $locationId) {
        __typename ... on Receipt { ${fieldsOf<Receipt>(receipt)} }
      }
    }
  `);

export interface OrderPayment {
  id: string;
  method: PaymentMethod;
  amountCents: number;
  status: string;
  createdAt: string;
}

export const PosOrderPaymentsDocument = operation<
  { orderPayments: OrderPayment[] },
  { orderId: string; locationId: string }
>('query PosOrderPayments($orderId: ID!, $locationId: ID!)', {
  orderPayments: {
    $: 'orderId: $orderId, locationId: $locationId',
    id: true,
    method: true,
    amountCents: true,
    status: true,
    createdAt: true,
  },
});

export interface PaymentReceipt {
  id: string;
  kind: ReceiptKind;
  provider: string;
  status: string;
  voidedAt: string | null;
  issuedAt: string | null;
  fiscalNumber: string | null;
  zRepNumber: string | null;
}

export const PosPaymentReceiptsDocument = ofPayment<PaymentReceipt>('PosPaymentReceipts', {
  id: true,
  kind: true,
  provider: true,
  status: true,
  voidedAt: true,
  issuedAt: true,
  fiscalNumber: true,
  zRepNumber: true,
});

/** Asked before anybody looks for a document on paper. */
export const PosReceiptServerStateDocument = ofPayment<
  Pick<ServerReceipt, 'kind' | 'status' | 'fiscalNumber' | 'zRepNumber' | 'fiscalDate' | 'printerSerial'>
>('PosReceiptServerState', {
  kind: true,
  status: true,
  fiscalNumber: true,
  zRepNumber: true,
  fiscalDate: true,
  printerSerial: true,
});

export const PosVoidPhysicalReceiptDocument = operation<
  { voidPhysicalReceipt: { id: string; kind: ReceiptKind; status: string } },
  OfPayment
>('mutation PosVoidPhysicalReceipt($paymentId: ID!, $locationId: ID!)', {
  voidPhysicalReceipt: { $: 'paymentId: $paymentId, locationId: $locationId', id: true, kind: true, status: true },
});

export interface DocumentReceipt {
  id: string;
  kind: ReceiptKind;
  status: string;
  orderId: string | null;
  amountCents: number;
  createdAt: string;
  issuedAt: string | null;
  voidedAt: string | null;
  documentNumber: string | null;
  fiscalNumber: string | null;
  zRepNumber: string | null;
}

export const PosDocumentReceiptDocument = ofPayment<DocumentReceipt>('PosDocumentReceipt', {
  id: true,
  kind: true,
  status: true,
  orderId: true,
  amountCents: true,
  createdAt: true,
  issuedAt: true,
  voidedAt: true,
  documentNumber: true,
  fiscalNumber: true,
  zRepNumber: true,
});

export interface InvoiceCustomer {
  companyName: string | null;
  firstName: string | null;
  lastName: string | null;
}

export interface InvoiceNode {
  id: string;
  customerId: string | null;
  customer: InvoiceCustomer | null;
  documentNumber: string | null;
  documentDate: string | null;
  sdiStatus: string | null;
  status: string;
  amountCents: number;
}

export const INVOICE_NODE: Selection<InvoiceNode> = {
  id: true,
  customerId: true,
  customer: { companyName: true, firstName: true, lastName: true },
  documentNumber: true,
  documentDate: true,
  sdiStatus: true,
  status: true,
  amountCents: true,
};

export interface DocumentInvoice extends InvoiceNode {
  orderId: string | null;
  lines: { id: string; position: number; description: string; quantity: number; grossCents: number }[] | null;
  totals: { documentTotalCents: number; vatTotalCents: number } | null;
}

export const PosDocumentInvoiceDocument = operation<{ invoice: DocumentInvoice | null }, ById>(
  'query PosDocumentInvoice($id: ID!, $locationId: ID!)',
  {
    invoice: {
      $: 'id: $id, locationId: $locationId',
      ...INVOICE_NODE,
      orderId: true,
      lines: { id: true, position: true, description: true, quantity: true, grossCents: true },
      totals: { documentTotalCents: true, vatTotalCents: true },
    },
  },
);

/** The order that a document belongs to, with what only the cloud works out. */
export interface DocumentOrder {
  id: string;
  channel: SalesChannel;
  tableId: string | null;
  status: string;
  customerId: string | null;
  customerName: string | null;
  totalCents: number;
  /** Whole percent. */
  vatBreakdown: { vatRate: number; vatCents: number }[];
  payments: Pick<OrderPayment, 'id' | 'method' | 'status'>[];
  items: {
    id: string;
    parentOrderItemId: string | null;
    type: string;
    status: string;
    name: string;
    note: string | null;
    quantity: number;
    lineTotalCents: number;
    modifiers: { id: string; name: string }[];
  }[];
}

export const PosDocumentOrderDocument = operation<{ order: DocumentOrder | null }, ById>(
  'query PosDocumentOrder($id: ID!, $locationId: ID!)',
  {
    order: {
      $: 'id: $id, locationId: $locationId',
      id: true,
      channel: true,
      tableId: true,
      status: true,
      customerId: true,
      customerName: true,
      totalCents: true,
      vatBreakdown: { vatRate: true, vatCents: true },
      payments: { id: true, method: true, status: true },
      items: {
        id: true,
        parentOrderItemId: true,
        type: true,
        status: true,
        name: true,
        note: true,
        quantity: true,
        lineTotalCents: true,
        modifiers: { id: true, name: true },
      },
    },
  },
);
