export type VatPrefix = keyof typeof BODY_BY_PREFIX;
export type VatNumberRule = 'vat_number_invalid' | 'vat_number_prefix_required';

/** The hint of the field. Its check digit is wrong, so nobody can keep it by mistake. */
export const VAT_NUMBER_PLACEHOLDER = 'IT00000000001';

/** What follows the prefix. XI is Northern Ireland; Greece writes EL. */
const BODY_BY_PREFIX = {
  AT: /^U\d{8}$/,
  BE: /^[01]\d{9}$/,
  BG: /^\d{9,10}$/,
  CY: /^\d{8}[A-Z]$/,
  CZ: /^\d{8,10}$/,
  DE: /^\d{9}$/,
  DK: /^\d{8}$/,
  EE: /^\d{9}$/,
  EL: /^\d{9}$/,
  ES: /^[A-Z\d]\d{7}[A-Z\d]$/,
  FI: /^\d{8}$/,
  FR: /^[A-Z\d]{2}\d{9}$/,
  HR: /^\d{11}$/,
  HU: /^\d{8}$/,
  IE: /^(\d{7}[A-Z]{1,2}|\d[A-Z+*]\d{5}[A-Z])$/,
  IT: /^\d{11}$/,
  LT: /^(\d{9}|\d{12})$/,
  LU: /^\d{8}$/,
  LV: /^\d{11}$/,
  MT: /^\d{8}$/,
  NL: /^\d{9}B\d{2}$/,
  PL: /^\d{10}$/,
  PT: /^\d{9}$/,
  RO: /^[1-9]\d{1,9}$/,
  SE: /^\d{10}01$/,
  SI: /^\d{8}$/,
  SK: /^\d{10}$/,
  XI: /^(\d{9}|\d{12}|GD\d{3}|HA\d{3})$/,
};
export const EU_VAT_PREFIXES = Object.keys(BODY_BY_PREFIX) as readonly VatPrefix[];

const PREFIXED = /^[A-Z]{2}/;
const FOREIGN_TAX_ID = /^[A-Z\d]{2,28}$/;

export const isEuVatPrefix = (prefix: string): prefix is VatPrefix => Object.hasOwn(BODY_BY_PREFIX, prefix);

export const compactTaxId = (text: string) => text.replace(/[\s./-]/g, '').toUpperCase();

export function vatPrefixForCountry(country: string | null | undefined): string | null {
  const code = country?.trim().toUpperCase() ?? '';
  if (!/^[A-Z]{2}$/.test(code)) return null;
  return code === 'GR' ? 'EL' : code;
}

/** A number that brings no prefix of its own gets the country's. */
export function normalizeVatNumber(vatNumber: string, country?: string | null): string {
  const compact = compactTaxId(vatNumber);
  if (PREFIXED.test(compact)) return compact.replace(/^GR/, 'EL');
  return compact && (vatPrefixForCountry(country) ?? '') + compact;
}

export const stripVatPrefix = (vatNumber: string) => compactTaxId(vatNumber).replace(PREFIXED, '');

export const sameVatNumber = (a?: string | null, b?: string | null, country: string | null = 'IT') =>
  normalizeVatNumber(a ?? '', country) === normalizeVatNumber(b ?? '', country);

export function validateVatNumber(vatNumber: string): VatNumberRule | null {
  const compact = compactTaxId(vatNumber);
  if (!PREFIXED.test(compact)) return 'vat_number_prefix_required';
  const prefix = compact.slice(0, 2);
  const body = compact.slice(2);
  const shape = isEuVatPrefix(prefix) ? BODY_BY_PREFIX[prefix] : FOREIGN_TAX_ID;
  const valid = prefix === 'IT' ? isValidPartitaIvaChecksum(body) : shape.test(body);
  return valid ? null : 'vat_number_invalid';
}

export function isValidPartitaIvaChecksum(text: string): boolean {
  if (!BODY_BY_PREFIX.IT.test(text)) return false;
  const sum = Array.from(text, Number).reduce((total, digit, place) => {
    const weighed = place % 2 === 0 ? digit : digit * 2;
    return total + (weighed > 9 ? weighed - 9 : weighed);
  }, 0);
  return sum % 10 === 0;
}

/** A number that is already stored isn't tested again. */
export function vatNumberProblem(vatNumber: string, stored?: string | null): VatNumberRule | null {
  if (vatNumber.trim() === '') return null;
  const normalized = normalizeVatNumber(vatNumber);
  return stored != null && normalized === normalizeVatNumber(stored) ? null : validateVatNumber(normalized);
}

/** All that can be asked of another country's numbers. */
export const foreignTaxIdProblem = (taxId: string) =>
  FOREIGN_TAX_ID.test(compactTaxId(taxId)) ? null : 'foreign_tax_id_invalid';
