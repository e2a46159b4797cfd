import { isRecord } from '../json';

const WORDS = { customer: 'cliente', answers: 'risposte', hours: 'orari', notes: 'note' };

/** What may still keep a work from being closed, in the order in which people are told. */
export type CloseMissingKey = keyof typeof WORDS;
export const CLOSE_MISSING_KEYS = Object.keys(WORDS) as readonly CloseMissingKey[];

/** What the cloud names when it refuses to close a work. */
export function closeMissingOfDetails(details: unknown): CloseMissingKey[] {
  const missing = isRecord(details) && Array.isArray(details.missing) ? details.missing : [];
  return CLOSE_MISSING_KEYS.filter((key) => missing.includes(key));
}

/** `isCustomerKnown` says that it isn't the customer who is missing, but what an invoice needs of them. */
export function closeMissingText(keys: readonly CloseMissingKey[], isCustomerKnown = false): string {
  if (keys.length === 0) return '';
  if (keys.length === 1 && keys[0] === 'customer') {
    return isCustomerKnown ? 'Mancano i dati fiscali del cliente' : 'Manca il cliente';
  }
  const words = keys.map((key) => (key === 'customer' && isCustomerKnown ? 'dati fiscali del cliente' : WORDS[key]));
  const last = words.pop()!;
  return `Mancano ${words.length > 0 ? `${words.join(', ')} e ` : ''}${last}`;
}
