import { operation } from '../../operation';
import { INVOICE_NODE } from './documents';
import type { InvoiceNode } from './documents';

export interface ServerPage<Node> {
  hasMore: boolean;
  endCursor: string | null;
  nodes: Node[];
}

interface PageOf<Filter> {
  locationId: string;
  filter: Filter | null;
  after: string | null;
  first: number;
}

export const PosInvoicesDocument = operation<{ invoices: ServerPage<InvoiceNode> }, PageOf<{ customerId: string }>>(
  'query PosInvoices($locationId: ID!, $filter: InvoiceFilterInput, $after: String, $first: Int)',
  {
    invoices: {
      $: 'locationId: $locationId, filter: $filter, after: $after, first: $first',
      hasMore: true,
      endCursor: true,
      nodes: INVOICE_NODE,
    },
  },
);

export interface ReceiptNode {
  customerId: string | null;
  customerName: string | null;
  receipt: {
    id: string;
    paymentId: string;
    documentNumber: string | null;
    fiscalNumber: string | null;
    createdAt: string;
    amountCents: number;
    voidedAt: string | null;
  };
}

export const PosReceiptsDocument = operation<
  { receipts: ServerPage<ReceiptNode> },
  PageOf<{ customerId?: string; search?: string }>
>('query PosReceipts($locationId: ID!, $filter: ReceiptFilterInput, $after: String, $first: Int)', {
  receipts: {
    $: 'locationId: $locationId, filter: $filter, after: $after, first: $first',
    hasMore: true,
    endCursor: true,
    nodes: {
      customerId: true,
      customerName: true,
      receipt: {
        id: true,
        paymentId: true,
        documentNumber: true,
        fiscalNumber: true,
        createdAt: true,
        amountCents: true,
        voidedAt: true,
      },
    },
  },
});
