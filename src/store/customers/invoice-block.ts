import { isInvoiceReady } from '../../domain/fiscal-identity/customer-problems';
import type { CustomerRecord } from './records';

/** Why a customer can't be chosen for an invoice at the checkout, which lets people complete an address later. */
export const checkoutPickBlockOf = ({ refusedRule, isLite }: CustomerRecord): 'refused' | 'lite' | null =>
  refusedRule !== null ? 'refused' : isLite ? 'lite' : null;

/** Why no invoice can be made out to a customer. */
export const invoiceBlockOf = (customer: CustomerRecord): 'refused' | 'lite' | 'incomplete' | null =>
  checkoutPickBlockOf(customer) ?? (isInvoiceReady(customer) ? null : 'incomplete');

export const customerInvoiceReady = (customer: CustomerRecord | null): boolean =>
  customer !== null && invoiceBlockOf(customer) === null;
