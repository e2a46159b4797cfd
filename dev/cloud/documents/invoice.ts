import { businessDayOf } from '../../../src/domain/time/business-day';
import type { CloudContext } from '../context';
import { customerView } from '../customers/view';
import type { CustomerRecord } from '../customers/records';
import { sumOf } from '../orders/bill';
import { timeZoneAt } from '../orders/house-time';
import type { RecordPayment } from '../orders/payments/payment-input';
import type { PaymentLine, PaymentRecord } from '../orders/records';
import type { InvoiceRecord } from './records';

export const grossOfLines = (lines: readonly PaymentLine[]) => sumOf(lines.map(({ grossCents }) => grossCents));

export const dayAt = ({ state }: Pick<CloudContext, 'state'>, locationId: string, instant: string): string =>
  businessDayOf(Date.parse(instant), timeZoneAt(state, locationId), 0);

interface NewInvoice extends Pick<InvoiceRecord, 'customerId' | 'lines' | 'locationId' | 'orderId'> {
  send: boolean;
}

export function issueInvoice({ send, ...invoice }: NewInvoice, { state, clock, nextInstant }: CloudContext) {
  const createdAt = nextInstant();
  const number = `${state.invoices.where('locationId', invoice.locationId).length + 1}/${createdAt.slice(0, 4)}`;
  const sentAt = send ? createdAt : null;
  return state.invoices.put({ ...invoice, id: clock.newId(), number, createdAt, sentAt });
}

/** What the office gets to do about a payment: an invoice now, or one to follow. */
export function invoicePayment(
  context: CloudContext,
  { id, orderId, locationId, emissionType, method, lines }: PaymentRecord,
  { deliveryNote }: RecordPayment,
  customer: CustomerRecord | null,
): void {
  if (!customer) return;
  const customerId = customer.id;
  if (emissionType === 'invoice') issueInvoice({ customerId, locationId, orderId, lines, send: true }, context);
  if (method !== 'fatturaASeguire') return;
  const toFollow = { id, locationId, customerId, deliveryNote: Boolean(deliveryNote), invoiceId: null };
  context.state.invoicesToFollow.put(toFollow);
}

/** The tax office takes its time: how long after sending each news comes, the latest first. */
const EXCHANGE = [
  { afterMs: 20_000, status: 'issued', sdiStatus: 'delivered' },
  { afterMs: 5000, status: 'issued', sdiStatus: 'sent' },
  { afterMs: 0, status: 'sending', sdiStatus: null },
] as const;

function exchangeOf({ sentAt }: InvoiceRecord, now: number) {
  if (!sentAt) return { status: 'pending', sdiStatus: null };
  const age = now - Date.parse(sentAt);
  return EXCHANGE.find(({ afterMs }) => age >= afterMs) ?? EXCHANGE.at(-1)!;
}

export function invoiceView(invoice: InvoiceRecord, context: CloudContext) {
  const { state, clock } = context;
  const { id, lines, number, createdAt, locationId, customerId } = invoice;
  const { status, sdiStatus } = exchangeOf(invoice, clock.now());
  const amountCents = grossOfLines(lines);
  return {
    __typename: 'Invoice',
    ...invoice,
    status,
    sdiStatus,
    amountCents,
    customer: customerView(state.customers.get(customerId)!, context),
    documentNumber: number,
    documentDate: dayAt(context, locationId, createdAt),
    lines: lines.map((line, index) => ({ ...line, id: `${id}-${index + 1}`, position: index + 1 })),
    totals: { documentTotalCents: amountCents, vatTotalCents: sumOf(lines.map(({ vatCents }) => vatCents)) },
  };
}
