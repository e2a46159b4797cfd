import { isForeignCountry } from './countries';
import { compactTaxId, foreignTaxIdProblem, isValidPartitaIvaChecksum } from './vat-number';

export type FiscalCodeRule = 'fiscal_code_invalid' | 'foreign_tax_id_invalid';

/** Nobody's: the hint of the field. */
export const FISCAL_CODE_PLACEHOLDER = 'RSSMRA80A01H501U';

/** Two people who would get the same code are told apart by letters in place of digits: L for 0 to V for 9. */
export const CODICE_FISCALE_PERSONA = /^[A-Z]{6}[\dLMNP-V]{2}[ABCDEHLMPRST][\dLMNP-V]{2}[A-Z][\dLMNP-V]{3}[A-Z]$/;

export const normalizeFiscalCode = compactTaxId;

/** A person's code, or the eleven digits of a company or body. */
export function validateFiscalCode(fiscalCode: string): 'fiscal_code_invalid' | null {
  const code = normalizeFiscalCode(fiscalCode);
  return isValidPartitaIvaChecksum(code) || isValidCodiceFiscaleChecksum(code) ? null : 'fiscal_code_invalid';
}

/** What a character counts in an odd place, by its digit or its place in the alphabet. */
const ODD_PLACE_VALUES = [1, 0, 5, 7, 9, 13, 15, 17, 19, 21, 2, 4, 18, 20, 11, 3, 6, 8, 12, 14, 16, 10, 22, 25, 24, 23];

export function isValidCodiceFiscaleChecksum(text: string): boolean {
  if (!CODICE_FISCALE_PERSONA.test(text)) return false;
  const values = Array.from(text, (character) => parseInt(character, 36)).map((value) =>
    value > 9 ? value - 10 : value,
  );
  const check = values.pop();
  const sum = values.reduce((total, value, index) => total + (index % 2 === 0 ? ODD_PLACE_VALUES[value] : value), 0);
  return sum % 26 === check;
}

/** A code that is already stored isn't tested again. */
export function fiscalCodeProblemOf(
  fiscalCode: string,
  stored?: string | null,
  country?: string | null,
): FiscalCodeRule | null {
  if (fiscalCode.trim() === '') return null;
  if (stored != null && normalizeFiscalCode(fiscalCode) === normalizeFiscalCode(stored)) return null;
  return isForeignCountry(country) ? foreignTaxIdProblem(fiscalCode) : validateFiscalCode(fiscalCode);
}
