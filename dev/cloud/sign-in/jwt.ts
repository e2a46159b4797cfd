import { createSigner } from '../signer';

const signer = createSigner();

export interface TokenClaims {
  sub: string;
  token_use: 'id' | 'access';
  iat: number;
  exp: number;
  email?: string;
  name?: string;
  given_name?: string;
  family_name?: string;
}

const encoded = (part: object) => Buffer.from(JSON.stringify(part)).toString('base64url');

export const signToken = (claims: TokenClaims): string =>
  signer.sign(`${encoded({ alg: 'HS256', typ: 'JWT' })}.${encoded(claims)}`);

/** The claims of a token that this cloud signed for this use and that is still valid; null for any other. */
export function verifyToken(token: string, use: TokenClaims['token_use'], now = Date.now()): TokenClaims | null {
  const payload = signer.open(token)?.split('.')[1];
  if (!payload) return null;
  const claims = JSON.parse(Buffer.from(payload, 'base64url').toString()) as TokenClaims;
  return claims.token_use === use && claims.exp > now / 1000 ? claims : null;
}

export const verifyIdToken = (token: string, now?: number): TokenClaims | null => verifyToken(token, 'id', now);
