import {
  customerKindOf,
  customerSaveProblems,
  invoiceCustomerProblems,
  type CustomerProblem,
} from '../../domain/fiscal-identity/customer-problems';
import { fatturaPaCustomerProblems } from '../../domain/fiscal-identity/e-invoice-problems';
import {
  changedCustomerFields,
  emptyCustomerFields,
  normalizeCustomerFields,
  type CustomerFields,
  type SomeCustomerFields,
} from './customer-fields';

/** Where the form for a new customer starts: most VAT numbers are Italian. */
export const newCustomerFields = (): CustomerFields => ({ ...emptyCustomerFields(), vatNumber: 'IT' });

export interface CustomerFormShape {
  kind: 'company' | 'person';
  /** A person whose whole name stands in the company's field. */
  byDenomination: boolean;
}

export function customerFormShape(customer: SomeCustomerFields, { isNew = false } = {}): CustomerFormShape {
  const { companyName, firstName, lastName, vatNumber } = normalizeCustomerFields(customer);
  const byDenomination = companyName !== null && vatNumber === null && !isNew;
  const isPerson = byDenomination || (companyName === null && (firstName ?? lastName) !== null);
  return { kind: isPerson ? 'person' : 'company', byDenomination };
}

/**
 * What keeps the form from being saved, the most telling first. What a stored customer has had all along never blocks a
 * correction of something else.
 */
export function missingCustomerFields(
  customer: SomeCustomerFields,
  stored: SomeCustomerFields | null = null,
): CustomerProblem[] {
  const fields = normalizeCustomerFields(customer);
  const problems: CustomerProblem[] = customerSaveProblems(fields, stored);
  if (customerKindOf(fields) === 'lite') return problems;
  const invoiceProblems = fatturaPaCustomerProblems(fields);
  if (stored === null) return [...problems, ...invoiceProblems];
  const changed = changedCustomerFields(stored, fields);
  return [...problems, ...invoiceProblems.filter(({ field }) => field in changed)];
}

export const invoiceMissing = invoiceCustomerProblems;

export const vatNumberKeyboard = (vatNumber: string | null | undefined) =>
  /^\s*it/i.test(vatNumber ?? '') ? 'number-pad' : 'default';
