import type { InvoiceCustomer } from '../api/operations/customers/documents';
import { customerName } from '../domain/customers/full-name';
import { houseDay } from '../domain/time/house-zone';
import { dayLabel } from '../ui/kit/text/days';

export const invoiceCustomerName = (customer: InvoiceCustomer | null): string | null =>
  (customer && customerName(customer)) || null;

/** The day on the house's calendar; a text that is no instant comes back as it is. */
export function instantDayLabel(instant: string): string {
  const time = Date.parse(instant);
  return dayLabel(Number.isNaN(time) ? instant : houseDay(time));
}
