import type { InvoiceCustomer } from '../api/operations/customers/documents';
import { customerName } from '../domain/customers/full-name';
import { clockTime } from '../domain/time/clock-time';
import { houseDay } from '../domain/time/house-zone';
import { dayLabel } from '../ui/kit/text/days';

export const invoiceCustomerName = (customer: InvoiceCustomer | null): string | null =>
  (customer && customerName(customer)) || null;

/** The day on the house's calendar; a text that is no instant comes back as it is. */
export function instantDayLabel(instant: string): string {
  const time = Date.parse(instant);
  return dayLabel(Number.isNaN(time) ? instant : houseDay(time));
}

/** A day alone, or with the time of an instant. */
export const dateLabel = (date: string): string =>
  date.length > 10 ? `${instantDayLabel(date)}, ${clockTime(date)}` : dayLabel(date);
