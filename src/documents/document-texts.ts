import type { InvoiceCustomer } from '../api/operations/customers/documents';
import { houseDay } from '../domain/time/house-zone';
import { dayLabel } from '../ui/kit/text/days';

export function invoiceCustomerName(customer: InvoiceCustomer | null): string | null {
  if (!customer) return null;
  const { companyName, firstName, lastName } = customer;
  return companyName || [firstName, lastName].filter(Boolean).join(' ') || null;
}

/** The day on the house's calendar; a text that is no instant comes back as it is. */
export function instantDayLabel(instant: string): string {
  const time = Date.parse(instant);
  return dayLabel(Number.isNaN(time) ? instant : houseDay(time));
}

export const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' · ');
