import type { DocumentInvoice, DocumentOrder, DocumentReceipt } from '../../api/operations/customers/documents';
import { invoiceBadge, receiptBadge, type DocumentBadge } from '../../domain/documents/document-badges';
import { documentOrderLines, linesCardTitle, receiptCoversOrder } from '../../domain/documents/document-order-lines';
import { receiptNumberLabel } from '../../domain/documents/receipt-void';
import { joined } from '../../domain/joined';
import { PAYMENT_METHOD_LABELS } from '../../domain/payments/payment-method-labels';
import { formatEuro } from '../../ui/kit/text/euro';
import { dateLabel, invoiceCustomerName } from '../document-texts';
import type { LoadedDocument } from './read-document';

export interface DocumentView {
  title: string;
  badge: DocumentBadge;
  subtitle: string;
  linesTitle: string;
  lines: { key: string; qty: string; name: string; details?: string[]; amount: string; muted?: boolean }[];
  rows: { label: string; amount: string }[];
  totalAmount: string;
  paymentText: string;
  customer: { id: string | null; name: string } | null;
}

/** What the two kinds of document say each in their own way. */
interface Contents extends Pick<DocumentView, 'badge' | 'lines' | 'paymentText' | 'rows' | 'title'> {
  date: string | null;
  totalCents: number;
  covers: boolean;
  customerId: string | null;
  customerName: string | null;
}

interface Surroundings {
  /** Where the order was served. */
  where: string | null;
  /** How the methods of the order's payments are told. */
  paidWith: (methods: string[]) => string;
}

export function documentView(document: LoadedDocument, { where, paidWith }: Surroundings): DocumentView {
  const { order } = document;
  const payment = order && paidWith(methodsOf(order));
  const { date, totalCents, covers, customerId, customerName, ...contents } =
    document.kind === 'receipt'
      ? receiptContents(document.receipt, order, payment)
      : invoiceContents(document.invoice, payment);
  return {
    ...contents,
    subtitle: joined(' · ', date && dateLabel(date), where),
    linesTitle: linesCardTitle({ covers, where, orderTotal: formatEuro(order?.totalCents ?? 0) }),
    totalAmount: formatEuro(totalCents),
    customer: customerName ? { id: customerId, name: customerName } : null,
  };
}

const methodsOf = ({ payments }: DocumentOrder) =>
  payments.filter(({ status }) => status === 'completed').map(({ method }) => PAYMENT_METHOD_LABELS[method]);

function receiptContents(receipt: DocumentReceipt, order: DocumentOrder | null, payment: string | null): Contents {
  const { zRepNumber, fiscalNumber, documentNumber, amountCents } = receipt;
  const number = receiptNumberLabel(zRepNumber, fiscalNumber) ?? documentNumber;
  const shared = {
    title: `Scontrino ${number || 'senza numero'}`,
    badge: receiptBadge(receipt),
    date: receipt.issuedAt ?? receipt.createdAt,
    totalCents: amountCents,
  };
  if (!order) {
    const paymentText = 'Righe e pagamento dell’ordine non disponibili';
    return { ...shared, covers: true, lines: [], rows: [], paymentText, customerId: null, customerName: null };
  }
  const covers = receiptCoversOrder(amountCents, order.totalCents);
  return {
    ...shared,
    covers,
    lines: documentOrderLines(order.items).map(({ amountCents: cents, ...line }) => ({
      ...line,
      amount: formatEuro(cents),
    })),
    rows: covers
      ? order.vatBreakdown
          .filter(({ vatCents }) => vatCents !== 0)
          .map(({ vatRate, vatCents }) => ({ label: `di cui IVA ${vatRate}%`, amount: formatEuro(vatCents) }))
      : [],
    paymentText: (covers && payment) || 'Incasso parziale dell’ordine',
    customerId: order.customerId,
    customerName: order.customerName,
  };
}

function invoiceContents(invoice: DocumentInvoice, payment: string | null): Contents {
  const { lines, totals, documentNumber, documentDate, amountCents, customer, customerId } = invoice;
  return {
    title: `Fattura ${documentNumber || 'senza numero'}`,
    badge: invoiceBadge(invoice),
    date: documentDate,
    totalCents: totals?.documentTotalCents ?? amountCents,
    covers: true,
    lines: (lines ?? [])
      .toSorted((a, b) => a.position - b.position)
      .map(({ id, quantity, description, grossCents }) => ({
        key: id,
        qty: String(quantity),
        name: description,
        amount: formatEuro(grossCents),
      })),
    rows: totals ? [{ label: 'di cui IVA', amount: formatEuro(totals.vatTotalCents) }] : [],
    paymentText: payment ?? 'Nessun incasso in cassa collegato',
    customerId,
    customerName: invoiceCustomerName(customer),
  };
}
