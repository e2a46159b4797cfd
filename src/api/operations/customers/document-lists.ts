import { type AnswerOf, flag, listOf, number, text, textOrNull } from '../../fields-of';
import { operation } from '../../operation';
import { INVOICE_NODE } from './documents';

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

export const PosInvoicesDocument = operation<PageOf<{ customerId: string }>>(
  'query PosInvoices($locationId: ID!, $filter: InvoiceFilterInput, $after: String, $first: Int)',
)({
  invoices: {
    $: 'locationId: $locationId, filter: $filter, after: $after, first: $first',
    hasMore: flag,
    endCursor: textOrNull,
    nodes: listOf(INVOICE_NODE),
  },
});

const RECEIPT_NODE = {
  customerId: textOrNull,
  customerName: textOrNull,
  receipt: {
    id: text,
    paymentId: text,
    documentNumber: textOrNull,
    fiscalNumber: textOrNull,
    createdAt: text,
    amountCents: number,
    voidedAt: textOrNull,
  },
};
export interface ReceiptNode extends AnswerOf<typeof RECEIPT_NODE> {}

export const PosReceiptsDocument = operation<PageOf<{ customerId?: string; search?: string }>>(
  'query PosReceipts($locationId: ID!, $filter: ReceiptFilterInput, $after: String, $first: Int)',
)({
  receipts: {
    $: 'locationId: $locationId, filter: $filter, after: $after, first: $first',
    hasMore: flag,
    endCursor: textOrNull,
    nodes: listOf(RECEIPT_NODE),
  },
});
