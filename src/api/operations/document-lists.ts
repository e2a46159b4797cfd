import { graphql } from '../graphql-executor';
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

export const PosInvoicesDocument = graphql<{ invoices: ServerPage<InvoiceNode> }, PageOf<{ customerId: string }>>(`
  query PosInvoices($locationId: ID!, $filter: InvoiceFilterInput, $after: String, $first: Int) {
    invoices(locationId: $locationId, filter: $filter, after: $after, first: $first) {
      hasMore endCursor nodes { ${INVOICE_NODE} }
    }
  }
`);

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

export const PosReceiptsDocument = graphql<
  { receipts: ServerPage<ReceiptNode> },
  PageOf<{ customerId?: string; search?: string }>
>(`
  query PosReceipts($locationId: ID!, $filter: ReceiptFilterInput, $after: String, $first: Int) {
    receipts(locationId: $locationId, filter: $filter, after: $after, first: $first) {
      hasMore
      endCursor
      nodes {
        customerId
        customerName
        receipt {
          id
          paymentId
          documentNumber
          fiscalNumber
          createdAt
          amountCents
          voidedAt
        }
      }
    }
  }
`);
