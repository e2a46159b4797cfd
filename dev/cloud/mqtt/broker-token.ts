import { createSigner } from '../signer';

const signer = createSigner();

/** A till as the broker lets it in. */
export interface BrokerTill {
  roles: ('terminal' | 'hub')[];
  locationId: string;
  terminalId: string;
  /** Milliseconds. */
  expiresAt: number;
}

export const signBrokerToken = (till: BrokerTill): string =>
  signer.sign(Buffer.from(JSON.stringify(till)).toString('base64url'));

/** Null for a token that this cloud didn't sign, and for an old one. */
export function verifyBrokerToken(token: string, now: number): BrokerTill | null {
  const claims = signer.open(token);
  if (claims === null) return null;
  const till = JSON.parse(Buffer.from(claims, 'base64url').toString()) as BrokerTill;
  return till.expiresAt > now ? till : null;
}
