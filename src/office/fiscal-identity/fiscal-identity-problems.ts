import { isForeignCountry } from '../../domain/fiscal-identity/countries';
import {
  CUSTOMER_ADDRESS_FIELDS,
  customerKindOf,
  invoiceCustomerProblems,
  taxIdRules,
  type StoredTaxIds,
  type TaxIdRule,
} from '../../domain/fiscal-identity/customer-problems';
import { FATTURA_PA_MAX_LENGTH } from '../../domain/fiscal-identity/fattura-pa-text';
import {
  customerNameProblem,
  ITALIAN_POSTAL_CODE_LENGTH,
  pecEmailProblem,
  type CustomerNameInput,
  type CustomerNameRule,
} from '../../domain/fiscal-identity/fiscal-identity-form';
import { sdiCodeProblem } from '../../domain/fiscal-identity/sdi-recipient';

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

export type FiscalIdentityRule =
  | CustomerNameRule
  | TaxIdRule
  | 'legal_address_required'
  | 'pec_email_invalid'
  | 'sdi_code_invalid'
  | 'tax_id_required';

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
