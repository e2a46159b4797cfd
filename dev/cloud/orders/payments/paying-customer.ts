import { businessOf } from '../../at-location';
import type { CloudContext } from '../../context';
import type { CustomerRecord } from '../../customers/records';
import { italianDigitsOf } from '../../customers/vat-number';
import { refusal } from '../../refusal';
import { refusePayment, type RecordPayment } from './payment-input';

/** What a fiscal document may name a customer by. */
export function fiscalIdOf({ vatNumber, fiscalCode }: CustomerRecord) {
  const digits = italianDigitsOf(vatNumber);
  if (digits) return { type: 'vatNumber', value: digits };
  return fiscalCode ? { type: 'fiscalCode', value: fiscalCode } : null;
}

/** Whom a payment's document is for, and whether they can have that document. */
export function customerOfPayment(
  context: CloudContext,
  { customerId, locationId, emissionType, method, deliveryNote }: RecordPayment,
): CustomerRecord | null {
  const customer = context.state.customers.get(customerId) ?? null;
  if (customerId && customer?.businessId !== businessOf(context, { locationId }))
    throw refusePayment('customer_not_found');
  if (emissionType === 'invoice' && !customer) throw refusal('BAD_REQUEST', 'invoice_customer_required');
  const followedByInvoice = method === 'fatturaASeguire';
  if (followedByInvoice && !(customer && fiscalIdOf(customer))) {
    throw refusePayment('invoice_to_follow_requires_fiscal_id');
  }
  if (deliveryNote && !followedByInvoice) throw refusePayment('delivery_note_requires_invoice_to_follow');
  return customer;
}
