import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

/** Signs texts with a key of its own, which is made anew with every start of the cloud. */
export function createSigner() {
  const key = randomBytes(32);
  const signatureOf = (text: string) => createHmac('sha256', key).update(text).digest();

  return {
    sign: (text: string): string => `${text}.${signatureOf(text).toString('base64url')}`,

    /** The text without its signature; null when nobody has signed it here. */
    open(signed: string): string | null {
      const end = signed.lastIndexOf('.');
      const text = signed.slice(0, Math.max(end, 0));
      const expected = signatureOf(text);
      const given = Buffer.from(signed.slice(end + 1), 'base64url');
      return given.length === expected.length && timingSafeEqual(given, expected) ? text : null;
    },
  };
}
