import { customerName, fullName, type Customer, type Person } from './full-name';

/** The contact's own name before the customer's. */
export const contactDisplayName = (contact: Person & { denomination: string | null }, customer: Customer): string =>
  contact.denomination?.trim() || fullName(contact) || customerName(customer);
