import { clampToFatturaPaLimit, FATTURA_PA_MAX_LENGTH } from '../../domain/fiscal-identity/fattura-pa-text';
import { normalizeVatNumber } from '../../domain/fiscal-identity/vat-number';
import { normalizeCustomerValue, type CustomerFields } from '../../store/customers/customer-fields';

const cutTo = (limit: keyof typeof FATTURA_PA_MAX_LENGTH) => (text: string) =>
  clampToFatturaPaLimit(text, FATTURA_PA_MAX_LENGTH[limit]);
const asGiven = (text: string) => text;

/** How a customer's field takes what is said about the company: cut to what an invoice holds, never refused. */
const TAKEN_AS = {
  vatNumber: (text: string) => normalizeVatNumber(text, 'IT'),
  fiscalCode: asGiven,
  sdiRecipientCode: asGiven,
  pecEmail: asGiven,
  legalStreet: cutTo('indirizzo'),
  legalHouseNumber: cutTo('numeroCivico'),
  legalPostalCode: asGiven,
  legalCity: cutTo('comune'),
  legalProvince: asGiven,
};
const TAKEN = Object.keys(TAKEN_AS) as (keyof typeof TAKEN_AS)[];

/** What the code that a company shows, or the register of companies, says about it. */
export type CompanyData = { readonly [Name in keyof typeof TAKEN_AS | 'businessName']?: string | null };

export function applyCompanyData(fields: CustomerFields, data: CompanyData): CustomerFields {
  const filled = { ...fields };
  for (const name of TAKEN) {
    const text = normalizeCustomerValue(data[name]);
    if (text !== null) filled[name] = TAKEN_AS[name](text);
  }
  const businessName = normalizeCustomerValue(data.businessName);
  if (businessName === null) return filled;
  return { ...filled, companyName: cutTo('denominazione')(businessName), firstName: null, lastName: null };
}

export interface CompanyDataEffect {
  /** A person's name has given way to a company's. */
  switchedToCompany: boolean;
}

export const describeCompanyDataEffect = (
  { firstName, lastName }: CustomerFields,
  { businessName }: CompanyData,
): CompanyDataEffect => ({
  switchedToCompany:
    normalizeCustomerValue(businessName) !== null &&
    (normalizeCustomerValue(firstName) ?? normalizeCustomerValue(lastName)) !== null,
});

export type CompanyDataSource = 'lookup' | 'qr';

export interface FormNotice {
  tone: 'muted' | 'danger';
  text: string;
}

const READ_FROM: Record<CompanyDataSource, string> = {
  lookup: 'Dati recuperati dalla partita IVA',
  qr: 'Dati letti dal QR',
};

export const companyDataNotice = (source: CompanyDataSource, { switchedToCompany }: CompanyDataEffect): FormNotice => ({
  tone: 'muted',
  text: `${READ_FROM[source]}: ${
    switchedToCompany
      ? "il cliente ora è un'azienda, nome e cognome sono stati sostituiti dalla ragione sociale. Controllali prima di salvare."
      : 'controllali prima di salvare.'
  }`,
});
