import type { InvoiceStatus } from '../../../src/api/schema-enums';
import { type AtLocation } from '../at-location';
import type { CloudModule } from '../cloud-module';
import type { CloudContext } from '../context';
import type { OrderRecord } from '../orders/records';
import { refusal } from '../refusal';
import { invoiceView } from './invoice';
import { receiptView, voidPhysicalReceipt } from './receipt';
import { createWorkInvoice, customersToInvoice } from './to-invoice';

interface AskedPage<Filter = object> extends AtLocation {
  filter?: ({ customerId?: string | null } & Filter) | null;
  after?: string | null;
  first?: number | null;
}

/** Newest first, each page from a place in the list on, so that new documents shift nothing. */
function pageOf<Document extends { id: string; createdAt: string }>(
  documents: readonly Document[],
  { after, first }: AskedPage,
) {
  const count = first ?? 20;
  if (count < 1) throw refusal('BAD_REQUEST', undefined, { message: `A page of ${count} documents` });
  const cursorOf = ({ createdAt, id }: Document) => `${createdAt} ${id}`;
  const asked = documents
    .filter((document) => !after || cursorOf(document) < after)
    .toSorted((a, b) => (cursorOf(a) > cursorOf(b) ? -1 : 1));
  const nodes = asked.slice(0, count);
  const last = nodes.at(-1);
  return { hasMore: asked.length > nodes.length, endCursor: last ? cursorOf(last) : null, nodes };
}

function receipts(asked: AskedPage<{ search?: string | null }>, { state }: CloudContext) {
  const { locationId, filter } = asked;
  const orderOf = (orderId: string): OrderRecord => state.orders.get(orderId)!;
  const search = filter?.search?.trim() ?? '';
  const found = state.receipts
    .where('locationId', locationId)
    .filter(({ kind }) => kind === 'sale')
    .map((receipt) => receiptView(receipt, state))
    .filter(({ documentNumber }) => !search || documentNumber?.includes(search))
    .filter(({ orderId }) => !filter?.customerId || orderOf(orderId).customerId === filter.customerId);
  const page = pageOf(found, asked);
  const nodes = page.nodes.map((receipt) => {
    const { customerId, customerName } = orderOf(receipt.orderId);
    return { customerId, customerName, receipt };
  });
  return { ...page, nodes };
}

interface InvoiceFilter {
  status?: InvoiceStatus | null;
  documentDateFrom?: string | null;
}

function invoices(asked: AskedPage<InvoiceFilter>, context: CloudContext) {
  const { customerId, status, documentDateFrom } = asked.filter ?? {};
  const found = context.state.invoices
    .where('locationId', asked.locationId)
    .filter((invoice) => !customerId || invoice.customerId === customerId)
    .map((invoice) => invoiceView(invoice, context))
    .filter((invoice) => !status || invoice.status === status)
    .filter(({ documentDate }) => !documentDateFrom || documentDate >= documentDateFrom);
  return pageOf(found, asked);
}

export const documentsModule: CloudModule = {
  Query: {
    orderPayments: {
      needs: 'order.read',
      resolve: ({ orderId, locationId }: AtLocation & { orderId: string }, { state }) =>
        state.payments.where('orderId', orderId).filter((payment) => payment.locationId === locationId),
    },
    fiscalDocuments: {
      needs: 'fiscalDocument.read',
      resolve: ({ paymentId, locationId }: AtLocation & { paymentId: string }, { state }) =>
        state.receipts
          .where('paymentId', paymentId)
          .filter((receipt) => receipt.locationId === locationId)
          .map((receipt) => receiptView(receipt, state)),
    },
    receipts: { needs: 'fiscalDocument.read', resolve: receipts },
    invoices: { needs: 'fiscalDocument.read', resolve: invoices },
    invoice: {
      needs: 'fiscalDocument.read',
      resolve: ({ id, locationId }: AtLocation & { id: string }, context) => {
        const invoice = context.state.invoices.get(id);
        return invoice?.locationId === locationId ? invoiceView(invoice, context) : null;
      },
    },
    customersToInvoice: { needs: 'invoice.write', resolve: customersToInvoice },
  },
  Mutation: {
    voidPhysicalReceipt: { needs: 'fiscalDocument.void', resolve: voidPhysicalReceipt },
    createWorkInvoice: { needs: 'invoice.write', resolve: createWorkInvoice },
  },
};
