import type { EInvoiceProblem } from './e-invoice-problems';
import { fiscalCodeProblemOf, type FiscalCodeRule } from './fiscal-code';
import { textOf, type FiscalIdentity } from './fiscal-identity';
import { vatNumberProblem, type VatNumberRule } from './vat-number';

export const CUSTOMER_ADDRESS_FIELDS = ['legalStreet', 'legalPostalCode', 'legalCity'] as const;

type NameRule =
  | 'customer_type_conflict'
  | 'customer_type_missing'
  | 'first_name_requires_last_name'
  | 'last_name_requires_first_name';
export type TaxIdRule = FiscalCodeRule | VatNumberRule;

export interface AddressProblem {
  rule: 'legal_field_required';
  field: (typeof CUSTOMER_ADDRESS_FIELDS)[number];
}
export type SaveProblem = AddressProblem | { rule: NameRule | TaxIdRule };
export type CustomerProblem = EInvoiceProblem | SaveProblem;

/** What the customer had before the edit. */
export interface StoredTaxIds {
  vatNumber?: string | null;
  fiscalCode?: string | null;
}

export const customerKindOf = (customer: FiscalIdentity): 'fiscal' | 'lite' =>
  vatNumberOf(customer) || textOf(customer.fiscalCode) ? 'fiscal' : 'lite';

/** The form begins with the country's prefix alone, which is no number yet. */
const vatNumberOf = ({ vatNumber }: FiscalIdentity) => textOf(vatNumber).replace(/^[a-z]{2}$/i, '');

/** A customer may have no legal address, but not half of one. */
export function customerSaveProblems(customer: FiscalIdentity, stored?: StoredTaxIds | null): SaveProblem[] {
  const missing = invoiceCustomerProblems(customer);
  return [
    ...[...nameRules(customer), ...taxIdRules(customer, stored)].map((rule) => ({ rule })),
    ...(missing.length < CUSTOMER_ADDRESS_FIELDS.length ? missing : []),
  ];
}

function nameRules(customer: FiscalIdentity): NameRule[] {
  const company = textOf(customer.companyName) !== '';
  const first = textOf(customer.firstName) !== '';
  const last = textOf(customer.lastName) !== '';
  const broken: Record<NameRule, boolean> = {
    customer_type_conflict: company && (first || last),
    first_name_requires_last_name: first && !last,
    last_name_requires_first_name: last && !first,
    customer_type_missing: !company && !(first && last),
  };
  return (Object.keys(broken) as NameRule[]).filter((rule) => broken[rule]);
}

export const taxIdRules = (customer: FiscalIdentity, stored?: StoredTaxIds | null): TaxIdRule[] =>
  [
    vatNumberProblem(vatNumberOf(customer), stored?.vatNumber),
    fiscalCodeProblemOf(textOf(customer.fiscalCode), stored?.fiscalCode, customer.legalCountry),
  ].filter((rule) => rule !== null);

export const invoiceCustomerProblems = (customer: FiscalIdentity): AddressProblem[] =>
  CUSTOMER_ADDRESS_FIELDS.filter((field) => !textOf(customer[field])).map((field) => ({
    rule: 'legal_field_required',
    field,
  }));

export const isInvoiceReady = (customer: FiscalIdentity) => invoiceCustomerProblems(customer).length === 0;
