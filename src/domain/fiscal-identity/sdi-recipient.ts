import { isForeignCountry } from './countries';
import { textOf } from './fiscal-identity';

/** An Italian customer without a code: the invoice waits in the tax office's online drawer. */
export const CODICE_DESTINATARIO_NESSUNO = '0000000';
export const CODICE_DESTINATARIO_ESTERO = 'XXXXXXX';

export const normalizeSdiRecipientCode = (code: string) => code.trim().toUpperCase();

export const defaultSdiRecipientCode = (country: string | null | undefined) =>
  isForeignCountry(country) ? CODICE_DESTINATARIO_ESTERO : CODICE_DESTINATARIO_NESSUNO;

export function sdiRecipientCodeFor(recipientCode: string | null | undefined, country: string | null | undefined) {
  const code = textOf(recipientCode).toUpperCase();
  return code && code !== CODICE_DESTINATARIO_NESSUNO ? code : defaultSdiRecipientCode(country);
}

/** A public administration has the code of its office, a character shorter. */
export function sdiCodeProblem(recipientCode: string, isPa: boolean, stored?: string): 'sdi_code_invalid' | null {
  const code = normalizeSdiRecipientCode(recipientCode);
  if (code === '' || code === textOf(stored).toUpperCase()) return null;
  return code.length === (isPa ? 6 : 7) ? null : 'sdi_code_invalid';
}
