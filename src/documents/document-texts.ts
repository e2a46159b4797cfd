import type { InvoiceCustomer } from '../api/operations/customers/documents';
import { dayInZone, dayLabel } from '../ui/kit/text/days';

export function invoiceCustomerName(customer: InvoiceCustomer | null): string | null {
  if (!customer) return null;
  const { companyName, firstName, lastName } = customer;
  return companyName || [firstName, lastName].filter(Boolean).join(' ') || null;
}

/** The day on the location's calendar; a text that is no instant comes back as it is. */
export function instantDayLabel(instant: string, timeZone: string): string {
  const time = Date.parse(instant);
  return dayLabel(Number.isNaN(time) ? instant : dayInZone(time, timeZone));
}

export const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' · ');
