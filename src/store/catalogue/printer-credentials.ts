import { openAtRest, sealAtRest } from '../../platform/at-rest/at-rest';

/** JSON with a user name and a password is never all hexadecimal digits; what was sealed always is. */
const isSealed = (stored: string) => /^[0-9a-f]+$/.test(stored);

/** Earlier tills kept the credentials in the clear: those read as they are. */
export const openCredentials = (stored: string | null) =>
  stored != null && isSealed(stored) ? openAtRest(stored) : (stored ?? null);

/** Sealing a text twice gives two texts, so what already holds it stays: an unchanged printer isn't written again. */
export function sealCredentials(text: string | null, stored: string | null): string | null {
  if (text === null) return null;
  return stored !== null && isSealed(stored) && openAtRest(stored) === text ? stored : sealAtRest(text);
}
