import type { CreateWorkInvoice, PaymentToInvoice } from '../../api/operations/customers/invoicing';
import { counted } from '../../domain/counted';
import { formatEuro } from '../../ui/kit/text/euro';

export type InvoicePayment = Pick<PaymentToInvoice, 'date' | 'grossCents' | 'id' | 'orderNumber'>;

/** The ids of the payments that the invoice is to hold. */
export type Checked = ReadonlySet<string>;

export const initialChecked = (payments: readonly InvoicePayment[]): Checked => new Set(payments.map(({ id }) => id));

export function toggleChecked(checked: Checked, id: string): Checked {
  const next = new Set(checked);
  if (!next.delete(id)) next.add(id);
  return next;
}

/** A payment may have been invoiced elsewhere since it was ticked: only those still listed count. */
const chosen = (payments: readonly InvoicePayment[], checked: Checked) => payments.filter(({ id }) => checked.has(id));

export const ordersText = (count: number) => counted(count, 'ordine', 'ordini');

export function issueSummary(payments: readonly InvoicePayment[], checked: Checked) {
  const ticked = chosen(payments, checked);
  const grossCents = ticked.reduce((sum, payment) => sum + payment.grossCents, 0);
  return {
    label: `Emetti fattura · ${ordersText(ticked.length)} · ${formatEuro(grossCents)}`,
    enabled: ticked.length > 0,
  };
}

export const createWorkInvoiceVariables = (
  locationId: string,
  customerId: string,
  payments: readonly InvoicePayment[],
  checked: Checked,
): CreateWorkInvoice => ({
  locationId,
  selection: { customerId, paymentIds: chosen(payments, checked).map(({ id }) => id) },
  seriesId: null,
  send: true,
});
