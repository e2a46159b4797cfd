import { normalizeCustomerValue, normalizeVatValue, type SomeCustomerFields } from './customer-fields';

export const customerLabel = (customer: SomeCustomerFields, fallback: string): string =>
  normalizeCustomerValue(customer.companyName) ??
  (joined(customer.firstName, customer.lastName) || (normalizeCustomerValue(customer.nickname) ?? fallback));

/** The text in which a search looks for what was typed. */
export const customerSearchText = (customer: SomeCustomerFields): string =>
  joined(
    customer.companyName,
    customer.firstName,
    customer.lastName,
    customer.nickname,
    normalizeVatValue(customer.vatNumber),
    customer.fiscalCode,
    customer.legalCity,
  ).toLowerCase();

const joined = (...values: (string | null | undefined)[]) =>
  values
    .map(normalizeCustomerValue)
    .filter((value) => value !== null)
    .join(' ');
