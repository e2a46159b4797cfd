import { isForeignCountry } from './countries';
import { CUSTOMER_ADDRESS_FIELDS, customerKindOf, invoiceCustomerProblems, taxIdRules } from './customer-problems';
import type { StoredTaxIds, TaxIdRule } from './customer-problems';
import { FATTURA_PA_MAX_LENGTH } from './fattura-pa-text';
import { textOf } from './fiscal-identity';
import { sdiCodeProblem } from './sdi-recipient';

export const ITALIAN_POSTAL_CODE_LENGTH = 5;

export interface CustomerNameInput {
  kind: 'company' | 'person';
  /** A person whose name stands in the company's field. */
  personDenomination: boolean;
  companyName: string;
  firstName: string;
  lastName: string;
}

export interface FiscalIdentityInput extends CustomerNameInput {
  vatNumber: string | null;
  fiscalCode: string | null;
  legalStreet: string | null;
  legalPostalCode: string | null;
  legalCity: string | null;
  legalCountry: string | null;
  sdiRecipientCode: string;
  pecEmail: string;
  isPa: boolean;
}

export interface FiscalIdentityOptions {
  /** What is stored is accepted as it is, even if it breaks a rule of today. */
  initial?: StoredTaxIds & { sdiRecipientCode?: string; pecEmail?: string };
  requireTaxId?: boolean;
  requireLegalAddress?: boolean;
}

type CustomerNameRule = 'company_name_required' | 'person_name_required';
export type FiscalIdentityRule =
  | CustomerNameRule
  | TaxIdRule
  | 'legal_address_required'
  | 'pec_email_invalid'
  | 'sdi_code_invalid'
  | 'tax_id_required';

export function customerNameProblem(input: CustomerNameInput): CustomerNameRule | null {
  if (input.kind === 'company' || input.personDenomination) {
    return input.companyName.trim() ? null : 'company_name_required';
  }
  return input.firstName.trim() && input.lastName.trim() ? null : 'person_name_required';
}

export function pecEmailProblem(pecEmail: string, stored?: string): 'pec_email_invalid' | null {
  const address = pecEmail.trim();
  if (address === '' || address === stored?.trim()) return null;
  return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(address) ? null : 'pec_email_invalid';
}

interface InvoiceRoute {
  sdiRecipientCode: string | null;
  pecEmail: string | null;
}

export type RecipientRule = 'pec_email_invalid' | 'sdi_code_invalid';

/** Where invoices shall go. Nobody says here whether the customer is a public office, so either length will do. */
export function recipientRules(customer: InvoiceRoute, stored?: InvoiceRoute | null): RecipientRule[] {
  const [code, storedCode] = [textOf(customer.sdiRecipientCode), textOf(stored?.sdiRecipientCode)];
  return [
    sdiCodeProblem(code, true, storedCode) && sdiCodeProblem(code, false, storedCode),
    pecEmailProblem(textOf(customer.pecEmail), textOf(stored?.pecEmail)),
  ].filter((rule) => rule !== null);
}

/** How much each input takes; no number means any length. */
export function customerFieldMaxLength(country: string | null) {
  const foreign = isForeignCountry(country);
  return {
    companyName: FATTURA_PA_MAX_LENGTH.denominazione,
    firstName: FATTURA_PA_MAX_LENGTH.nome,
    lastName: FATTURA_PA_MAX_LENGTH.cognome,
    street: FATTURA_PA_MAX_LENGTH.indirizzo,
    houseNumber: FATTURA_PA_MAX_LENGTH.numeroCivico,
    city: FATTURA_PA_MAX_LENGTH.comune,
    postalCode: foreign ? undefined : ITALIAN_POSTAL_CODE_LENGTH,
    fiscalCode: foreign ? FATTURA_PA_MAX_LENGTH.idCodice : undefined,
  };
}

export function fiscalIdentityProblems(
  input: FiscalIdentityInput,
  { initial, requireTaxId = false, requireLegalAddress = false }: FiscalIdentityOptions = {},
): FiscalIdentityRule[] {
  const missing = invoiceCustomerProblems(input).length;
  const addressNeeded = requireLegalAddress || missing < CUSTOMER_ADDRESS_FIELDS.length;
  return [
    customerNameProblem(input),
    requireTaxId && customerKindOf(input) === 'lite' ? ('tax_id_required' as const) : null,
    ...taxIdRules(input, initial),
    addressNeeded && missing > 0 ? ('legal_address_required' as const) : null,
    sdiCodeProblem(input.sdiRecipientCode, input.isPa, initial?.sdiRecipientCode),
    pecEmailProblem(input.pecEmail, initial?.pecEmail),
  ].filter((rule) => rule !== null);
}
