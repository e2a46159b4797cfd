import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

/** Made anew with every start of the cloud. */
const key = randomBytes(32);

/** A till as the broker lets it in. */
export interface BrokerTill {
  roles: ('terminal' | 'hub')[];
  locationId: string;
  terminalId: string;
  /** Milliseconds. */
  expiresAt: number;
}

const signatureOf = (claims: string) => createHmac('sha256', key).update(claims).digest();

export function signBrokerToken(till: BrokerTill): string {
  const claims = Buffer.from(JSON.stringify(till)).toString('base64url');
  return `${claims}.${signatureOf(claims).toString('base64url')}`;
}

/** Null for a token that this cloud didn't sign, and for an old one. */
export function verifyBrokerToken(token: string, now: number): BrokerTill | null {
  const [claims = '', signature = ''] = token.split('.');
  const expected = signatureOf(claims);
  const given = Buffer.from(signature, 'base64url');
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return null;
  const till = JSON.parse(Buffer.from(claims, 'base64url').toString()) as BrokerTill;
  return till.expiresAt > now ? till : null;
}
