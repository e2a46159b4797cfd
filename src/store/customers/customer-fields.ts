import { normalizeFiscalCode } from '../../domain/fiscal-identity/fiscal-code';
import { normalizeSdiRecipientCode } from '../../domain/fiscal-identity/sdi-recipient';
import { normalizeVatNumber, sameVatNumber } from '../../domain/fiscal-identity/vat-number';

/** What people can edit about a customer, as the till lists and compares it. */
export const CUSTOMER_FIELD_NAMES = [
  /** Also the name of a person who is kept under one name. */
  'companyName',
  'firstName',
  'lastName',
  'fiscalCode',
  'vatNumber',
  'legalStreet',
  'legalHouseNumber',
  'legalPostalCode',
  'legalCity',
  'legalProvince',
  'pecEmail',
  'sdiRecipientCode',
  'nickname',
  'note',
] as const;

export type CustomerFieldName = (typeof CUSTOMER_FIELD_NAMES)[number];
export type CustomerFields = Record<CustomerFieldName, string | null>;

/** Any record about a customer will do: absent, null and blank all mean that the till doesn't know. */
export type SomeCustomerFields = { readonly [Name in CustomerFieldName]?: string | null };

type Typed = string | null | undefined;

export const normalizeCustomerValue = (value: Typed): string | null => value?.trim() || null;

/** A country prefix alone is where the form starts, not a number. */
export function normalizeVatValue(value: Typed): string | null {
  const text = normalizeCustomerValue(value);
  return text && !/^[a-z]{2}$/i.test(text) ? text : null;
}

export function normalizeCustomerFields(customer: SomeCustomerFields): CustomerFields {
  const fields = {} as CustomerFields;
  for (const name of CUSTOMER_FIELD_NAMES) fields[name] = normalizeCustomerValue(customer[name]);
  fields.vatNumber = normalizeVatValue(customer.vatNumber);
  return fields;
}

export const emptyCustomerFields = (): CustomerFields => normalizeCustomerFields({});

/** What an edit says anew. `after` has to be whole: a field that it lacks counts as cleared. */
export function changedCustomerFields(before: SomeCustomerFields, after: SomeCustomerFields): Partial<CustomerFields> {
  const old = normalizeCustomerFields(before);
  const fresh = normalizeCustomerFields(after);
  const changes: Partial<CustomerFields> = {};
  for (const name of CUSTOMER_FIELD_NAMES) {
    const isSame = name === 'vatNumber' ? sameVatNumber : Object.is;
    if (!isSame(old[name], fresh[name])) changes[name] = fresh[name];
  }
  return changes;
}

/** Lays typed or scanned data over a customer who exists. A company's name replaces a person's, and the other way round. */
export function mergeIntoExisting<Customer extends SomeCustomerFields>(
  existing: Customer,
  typed: SomeCustomerFields,
): Customer {
  const known = Object.entries(normalizeCustomerFields(typed)).filter(([, value]) => value !== null);
  const merged = { ...existing, ...Object.fromEntries(known) };
  if (normalizeCustomerValue(typed.companyName)) return { ...merged, firstName: null, lastName: null };
  const isPerson = normalizeCustomerValue(typed.firstName) ?? normalizeCustomerValue(typed.lastName);
  return isPerson ? { ...merged, companyName: null } : merged;
}

/** For a number typed by somebody who took Italy for granted. */
export function withPrefixedVatNumber<Customer extends SomeCustomerFields>(customer: Customer) {
  const vatNumber = normalizeVatValue(customer.vatNumber);
  return { ...customer, vatNumber: vatNumber && normalizeVatNumber(vatNumber, 'IT') };
}

/** The tax ids as they are kept. */
export function canonicalTaxIds<Customer extends SomeCustomerFields>(customer: Customer) {
  const vatNumber = normalizeVatValue(customer.vatNumber);
  const fiscalCode = normalizeCustomerValue(customer.fiscalCode);
  const sdiRecipientCode = normalizeCustomerValue(customer.sdiRecipientCode);
  return {
    ...customer,
    vatNumber: vatNumber && normalizeVatNumber(vatNumber),
    fiscalCode: fiscalCode && normalizeFiscalCode(fiscalCode),
    sdiRecipientCode: sdiRecipientCode && normalizeSdiRecipientCode(sdiRecipientCode),
  };
}
