import { isForeignCountry } from './countries';
import { FATTURA_PA_MAX_LENGTH, latin1Unrepresentable, toLatin1 } from './fattura-pa-text';
import { textOf, type FiscalIdentity } from './fiscal-identity';
import { foreignTaxIdProblem, stripVatPrefix } from './vat-number';

export type EInvoiceProblem =
  | { rule: 'sdi_text_unrepresentable'; field: keyof FiscalIdentity; characters: string }
  | { rule: 'sdi_text_too_long'; field: keyof FiscalIdentity; max: number; length: number }
  | {
      rule: 'foreign_tax_id_invalid' | 'sdi_postal_code_invalid' | 'sdi_province_invalid';
      field: keyof FiscalIdentity;
    };

export const FATTURA_PA_CAP_SHAPE = /^\d{5}$/;
export const FATTURA_PA_PROVINCE_SHAPE = /^[A-Z]{2}$/;
/** Stands for any address abroad. */
export const FOREIGN_POSTAL_CODE = '00000';

const MEASURED_FIELDS = [
  ['companyName', 'denominazione'],
  ['firstName', 'nome'],
  ['lastName', 'cognome'],
  ['legalStreet', 'indirizzo'],
  ['legalHouseNumber', 'numeroCivico'],
  ['legalCity', 'comune'],
] as const;

/** What keeps a customer's data out of an electronic invoice. */
export const fatturaPaCustomerProblems = (customer: FiscalIdentity): EInvoiceProblem[] => [
  ...MEASURED_FIELDS.flatMap(([field, limit]) =>
    textProblems(field, textOf(customer[field]), FATTURA_PA_MAX_LENGTH[limit]),
  ),
  ...(isForeignCountry(customer.legalCountry) ? foreignProblems(customer) : italianProblems(customer)),
];

function textProblems(field: keyof FiscalIdentity, text: string, max: number): EInvoiceProblem[] {
  const latin1 = toLatin1(text);
  // Alone among the texts, a house number takes no accents or signs such as °.
  const accented = field === 'legalHouseNumber' ? (latin1.match(/[\u0080-\u00ff]/g) ?? []) : [];
  const characters = [...new Set([...latin1Unrepresentable(text), ...accented])].join('');
  if (characters) return [{ rule: 'sdi_text_unrepresentable', field, characters }];
  return latin1.length > max ? [{ rule: 'sdi_text_too_long', field, max, length: latin1.length }] : [];
}

function italianProblems(customer: FiscalIdentity): EInvoiceProblem[] {
  const postalCode = textOf(customer.legalPostalCode);
  const province = textOf(customer.legalProvince).toUpperCase();
  const problems: EInvoiceProblem[] = [];
  if (postalCode && !FATTURA_PA_CAP_SHAPE.test(postalCode)) {
    problems.push({ rule: 'sdi_postal_code_invalid', field: 'legalPostalCode' });
  }
  if (province && !FATTURA_PA_PROVINCE_SHAPE.test(province)) {
    problems.push({ rule: 'sdi_province_invalid', field: 'legalProvince' });
  }
  return problems;
}

function foreignProblems(customer: FiscalIdentity): EInvoiceProblem[] {
  const field = (['vatNumber', 'fiscalCode'] as const).find((name) => textOf(customer[name]));
  if (!field) return [];
  const taxId = customer[field]!;
  const rule = foreignTaxIdProblem(field === 'vatNumber' ? stripVatPrefix(taxId) : taxId);
  return rule ? [{ rule, field }] : [];
}
