import {
  compactTaxId,
  EU_VAT_PREFIXES,
  isEuVatPrefix,
  validateVatNumber,
  type VatPrefix,
} from '../../domain/fiscal-identity/vat-number';

export const DEFAULT_VAT_PREFIX = 'IT';
/** For numbers from outside the EU: typed whole, with whatever letters they have. */
export const OTHER_VAT_PREFIX = 'OTHER';
export const VAT_PREFIX_OPTIONS: readonly VatPrefix[] = [
  DEFAULT_VAT_PREFIX,
  ...EU_VAT_PREFIXES.filter((prefix) => prefix !== DEFAULT_VAT_PREFIX),
];

export type VatPrefixChoice = VatPrefix | typeof OTHER_VAT_PREFIX;
export interface VatFieldView {
  prefix: VatPrefixChoice;
  body: string;
}

export function splitVatNumber(stored: string): VatFieldView {
  const vatNumber = compactTaxId(stored);
  const prefix = vatNumber.slice(0, 2);
  if (isEuVatPrefix(prefix)) return { prefix, body: vatNumber.slice(2) };
  return { prefix: /^[A-Z]/.test(vatNumber) ? OTHER_VAT_PREFIX : DEFAULT_VAT_PREFIX, body: vatNumber };
}

export function joinVatNumber(prefix: VatPrefixChoice, body: string): string {
  const compact = compactTaxId(body);
  return compact === '' || prefix === OTHER_VAT_PREFIX ? compact : prefix + compact;
}

/** What to store after an edit. A number pasted whole brings its own prefix, which may be another country's. */
export function vatNumberAfterBodyEdit(prefix: VatPrefixChoice, body: string, previousBody = ''): string {
  const joined = joinVatNumber(prefix, body);
  if (prefix === OTHER_VAT_PREFIX) return joined;
  const typed = compactTaxId(body);
  const pasted = typed.length > compactTaxId(previousBody).length + 1;
  const complete = validateVatNumber(typed) === null;
  if (typed.startsWith(prefix)) {
    return complete || (pasted && validateVatNumber(joined) !== null) ? typed : joined;
  }
  return pasted && complete && isEuVatPrefix(typed.slice(0, 2)) ? typed : joined;
}

/** A prefix picked before anything is typed shows, though there is nothing to store yet. */
export function vatFieldView(stored: string, picked: VatPrefixChoice | null): VatFieldView {
  const split = splitVatNumber(stored);
  const prefix = picked && (picked === OTHER_VAT_PREFIX || split.body === '') ? picked : split.prefix;
  return { prefix, body: prefix === OTHER_VAT_PREFIX ? stored : split.body };
}
