import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

/** Made anew with every start of the cloud, like everything else it knows. */
const key = randomBytes(32);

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
const signatureOf = (text: string) => createHmac('sha256', key).update(text).digest();

export function signToken(claims: TokenClaims): string {
  const text = `${encoded({ alg: 'HS256', typ: 'JWT' })}.${encoded(claims)}`;
  return `${text}.${signatureOf(text).toString('base64url')}`;
}

/** The claims of a token that this cloud signed for this use and that is still valid; null for any other. */
export function verifyToken(token: string, use: TokenClaims['token_use'], now = Date.now()): TokenClaims | null {
  const [header, payload, signature] = token.split('.');
  if (!payload || !signature) return null;
  const expected = signatureOf(`${header}.${payload}`);
  const given = Buffer.from(signature, 'base64url');
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return null;
  const claims = JSON.parse(Buffer.from(payload, 'base64url').toString()) as TokenClaims;
  return claims.token_use === use && claims.exp > now / 1000 ? claims : null;
}

export const verifyIdToken = (token: string, now?: number): TokenClaims | null => verifyToken(token, 'id', now);
