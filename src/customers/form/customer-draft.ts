import type { InvoicingQrData } from '../../domain/fiscal-identity/invoicing-qr';
import {
  changedCustomerFields,
  CUSTOMER_FIELD_NAMES,
  normalizeCustomerFields,
  normalizeCustomerValue,
  withPrefixedVatNumber,
  type CustomerFieldName,
  type CustomerFields,
} from '../../store/customers/customer-fields';
import { customerFormShape, newCustomerFields, type CustomerFormShape } from '../../store/customers/customer-form';
import type { CustomerRecord } from '../../store/customers/records';
import { applyCompanyData, type CompanyData } from '../company-data/company-data';
import { existingCustomerWithTyped } from './existing-customer';

/** What the form starts with besides what is stored. */
export interface CustomerSeed {
  fields?: Partial<CustomerFields>;
  qr?: InvoicingQrData;
}

export interface CustomerDraft extends CustomerFormShape {
  fields: CustomerFields;
  /** One more address for the customer's invoices. */
  invoiceEmail: string;
  /** The customer who is corrected, as they were when they came into the form; null for a new one. */
  edited: CustomerRecord | null;
  /** Not all of it was typed by the operator, who is therefore asked before an existing customer changes. */
  filledFromOutside: boolean;
  /** The fields at the opening. */
  opening: CustomerFields;
  /** The name that a search began with: it says whom to look for, not what they are called. */
  searchedName: string | null;
}

const shapeFor = (fields: CustomerFields, edited: CustomerRecord | null) =>
  customerFormShape(fields, { isNew: edited === null });

const fieldsOf = (customer: CustomerRecord): CustomerFields => withPrefixedVatNumber(normalizeCustomerFields(customer));

export function startingDraft(edited: CustomerRecord | null, seed: CustomerSeed | null): CustomerDraft {
  const known = { ...(edited ? fieldsOf(edited) : newCustomerFields()), ...seed?.fields };
  const fields = seed?.qr ? applyCompanyData(known, seed.qr) : known;
  return {
    ...shapeFor(fields, edited),
    fields,
    invoiceEmail: '',
    edited,
    filledFromOutside: seed?.qr !== undefined,
    opening: fields,
    searchedName: seed?.fields?.companyName ?? null,
  };
}

const UPPER_CASE: readonly CustomerFieldName[] = ['vatNumber', 'fiscalCode', 'sdiRecipientCode', 'legalProvince'];

export function withText(draft: CustomerDraft, name: CustomerFieldName, typed: string): CustomerDraft {
  const text = UPPER_CASE.includes(name) ? typed.toUpperCase() : typed;
  return { ...draft, fields: { ...draft.fields, [name]: text.trim() === '' ? null : text } };
}

const NO_PERSON = { firstName: null, lastName: null };
const NO_COMPANY = { companyName: null };

/** A customer has one kind of name: the others go. */
export function withKind(draft: CustomerDraft, kind: CustomerDraft['kind']): CustomerDraft {
  if (kind === draft.kind) return draft;
  const fields = { ...draft.fields, ...(kind === 'company' ? NO_PERSON : NO_COMPANY) };
  return { ...draft, kind, byDenomination: false, fields };
}

export function withDenominationToggled(draft: CustomerDraft): CustomerDraft {
  const byDenomination = !draft.byDenomination;
  return { ...draft, byDenomination, fields: { ...draft.fields, ...(byDenomination ? NO_PERSON : NO_COMPANY) } };
}

export function withCompanyData(draft: CustomerDraft, data: CompanyData): CustomerDraft {
  const fields = applyCompanyData(draft.fields, data);
  return { ...draft, ...shapeFor(fields, draft.edited), fields, filledFromOutside: true };
}

/** Goes on with a customer who exists already, and with what was typed for a new one. */
export function adopting(draft: CustomerDraft, edited: CustomerRecord): CustomerDraft {
  const fields = existingCustomerWithTyped(edited, typedFields(draft));
  return { ...draft, ...shapeFor(fields, edited), fields, edited, filledFromOutside: true };
}

/** What says something about the customer, without a name that was only searched for. */
export const typedFields = ({ fields, searchedName }: CustomerDraft): CustomerFields =>
  fields.companyName === searchedName ? { ...fields, companyName: null } : fields;

/** Another record of the same customer, for a form that says nothing new about them yet. */
export function reloaded(draft: CustomerDraft, edited: CustomerRecord): CustomerDraft {
  const fields = fieldsOf(edited);
  return { ...draft, ...shapeFor(fields, edited), fields, opening: fields, edited };
}

export const isTouched = ({ fields, opening, invoiceEmail }: CustomerDraft): boolean =>
  normalizeCustomerValue(invoiceEmail) !== null || CUSTOMER_FIELD_NAMES.some((name) => fields[name] !== opening[name]);

const NAMES = ['companyName', 'firstName', 'lastName'] as const;

/** What a form says of a customer, and what was known of them when it opened. */
export type CustomerEdit = Pick<CustomerDraft, 'fields' | 'edited'>;

/** What the form says anew about the customer who is edited. Their names belong together. */
export function changesOf({ fields, edited }: CustomerEdit): Partial<CustomerFields> {
  const changes = changedCustomerFields(edited ?? {}, fields);
  if (NAMES.some((name) => name in changes)) for (const name of NAMES) changes[name] = fields[name];
  return changes;
}

/** Whether saving would write anything: a code may have said something new before anybody typed. */
export const hasNews = (draft: CustomerDraft): boolean =>
  draft.edited === null ||
  normalizeCustomerValue(draft.invoiceEmail) !== null ||
  Object.keys(changesOf(draft)).length > 0;
