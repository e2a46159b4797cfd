import type { CloudContext } from '../context';
import { customerView } from '../customers/view';
import { sumOf } from '../orders/bill';
import { refusal } from '../refusal';
import { dayAt, grossOfLines, issueInvoice } from './invoice';
import type { InvoiceToFollowRecord } from './records';

const refuseInvoice = (rule: string) => refusal('WORK_INVOICE_VALIDATION_ERROR', rule);

/** The tax office wants the invoices of a month by the middle of the next. */
function deadlineOf(day: string): string {
  const [year, month] = day.split('-').map(Number) as [number, number];
  return new Date(Date.UTC(year, month, 15)).toISOString().slice(0, 10);
}

/** Why nothing can be invoiced to a customer. */
function blockOf({ state }: CloudContext, customerId: string, paymentIds: readonly string[]): string | null {
  if (state.customers.get(customerId)?.kind !== 'fiscal') return 'customer_is_lite';
  const isUntaxed = paymentIds.some((id) => state.payments.get(id)!.lines.some(({ vatRate }) => vatRate === 0));
  return isUntaxed ? 'deferred_zero_rate_without_natura' : null;
}

export function customersToInvoice(
  { locationId, through }: { locationId: string; through: string },
  context: CloudContext,
) {
  const { state, clock } = context;
  const refuseSearch = (rule: string) => refusal('INVOICE_SEARCH_VALIDATION_ERROR', rule);
  if (!/^\d{4}-\d\d-\d\d$/.test(through)) throw refuseSearch('work_invoice_through_invalid');
  if (through > dayAt(context, locationId, new Date(clock.now()).toISOString())) {
    throw refuseSearch('work_invoice_through_in_future');
  }
  const waiting = state.invoicesToFollow.where('locationId', locationId).filter(({ id, invoiceId }) => {
    return !invoiceId && dayAt(context, locationId, state.payments.get(id)!.createdAt) <= through;
  });
  return [...new Set(waiting.map(({ customerId }) => customerId))].map((customerId) => {
    const ofCustomer = waiting.filter((payment) => payment.customerId === customerId);
    const payments = ofCustomer
      .filter(({ deliveryNote }) => !deliveryNote)
      .map((payment) => paymentView(payment, context));
    const ids = ofCustomer.map(({ id }) => id);
    const blockedRule = blockOf(context, customerId, ids);
    return {
      customerId,
      name: customerView(state.customers.get(customerId)!, context).displayName,
      grossCents: sumOf(ids.map((id) => state.payments.get(id)!.amountCents)),
      missingFiscalData: blockedRule === 'customer_is_lite',
      blockedRule,
      payments,
      deliveryNotes: ofCustomer.filter(({ deliveryNote }) => deliveryNote),
    };
  });
}

function paymentView({ id, locationId }: InvoiceToFollowRecord, context: CloudContext) {
  const { orderId, createdAt, lines } = context.state.payments.get(id)!;
  const date = dayAt(context, locationId, createdAt);
  const orderNumber = context.state.orders.get(orderId)!.displayNumber;
  return { id, date, orderNumber, grossCents: grossOfLines(lines), deadline: deadlineOf(date) };
}

interface WorkInvoice {
  locationId: string;
  selection: { customerId: string; paymentIds: readonly string[] };
  send?: boolean | null;
}

export function createWorkInvoice(
  { locationId, selection: { customerId, paymentIds }, send }: WorkInvoice,
  context: CloudContext,
) {
  const { state } = context;
  if (!state.locations.get(locationId)!.receiptProvider) throw refusal('FISCAL_PROVIDER_NOT_CONFIGURED');
  if (paymentIds.length === 0) throw refuseInvoice('work_invoice_selection_empty');
  const chosen = [...new Set(paymentIds)].map((id) => {
    const payment = state.invoicesToFollow.get(id);
    if (payment?.locationId === locationId && !payment.deliveryNote) return payment;
    throw refuseInvoice('deferred_payment_not_invoice_to_follow');
  });
  if (chosen.some((payment) => payment.customerId !== customerId)) {
    throw refuseInvoice('work_invoice_multiple_customers');
  }
  if (chosen.some(({ invoiceId }) => invoiceId)) throw refuseInvoice('deferred_already_invoiced');
  const block = blockOf(context, customerId, paymentIds);
  if (block) throw refuseInvoice(block);

  const payments = chosen.map(({ id }) => state.payments.get(id)!);
  const [orderId, ...others] = new Set(payments.map((payment) => payment.orderId));
  const invoice = issueInvoice(
    {
      customerId,
      locationId,
      orderId: others.length === 0 ? orderId! : null,
      lines: payments.flatMap(({ lines }) => lines),
      send: Boolean(send),
    },
    context,
  );
  for (const payment of chosen) state.invoicesToFollow.put({ ...payment, invoiceId: invoice.id });
  return invoice;
}
