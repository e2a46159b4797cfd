import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { randomBytes } from '../../platform/random';
import type { SessionTokens } from '../../accounts/session/token-storage';

/** Signing in on the cloud's own page, which sends the browser back with a code. */
export interface HostedSignIn {
  /** The page's address, without a path. */
  authDomain: string;
  clientId: string;
}

const base64url = (bytes: Uint8Array) =>
  btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '');

export interface AuthorizeOptions extends HostedSignIn {
  redirectUri: string;
  scopes?: readonly string[];
  identityProvider?: string;
}

/** The address to open, and what the caller keeps until the answer comes back. */
export function buildAuthorizeUrl(options: AuthorizeOptions): { url: string; verifier: string; state: string } {
  const { authDomain, clientId, redirectUri, scopes = ['openid', 'email'], identityProvider } = options;
  const verifier = base64url(randomBytes(32));
  const state = base64url(randomBytes(16));
  const parameters = new URLSearchParams({
    response_type: 'code',
    client_id: clientId,
    redirect_uri: redirectUri,
    scope: scopes.join(' '),
    state,
    code_challenge: base64url(sha256(utf8ToBytes(verifier))),
    code_challenge_method: 'S256',
    ...(identityProvider ? { identity_provider: identityProvider } : {}),
  });
  return { url: `${authDomain}/oauth2/authorize?${parameters}`, verifier, state };
}

async function requestTokens(authDomain: string, parameters: Record<string, string>, failure: string) {
  const response = await fetch(`${authDomain}/oauth2/token`, {
    method: 'POST',
    headers: { 'content-type': 'application/x-www-form-urlencoded' },
    body: new URLSearchParams(parameters).toString(),
  });
  if (!response.ok) throw new Error(`${failure}: HTTP ${response.status}`);
  return (await response.json()) as { access_token: string; id_token: string; refresh_token?: string };
}

export async function exchangeCodeForTokens(
  { authDomain, clientId, redirectUri }: HostedSignIn & { redirectUri: string },
  answer: { expectedState: string; returnedState: string; code: string; verifier: string },
): Promise<SessionTokens> {
  if (answer.returnedState !== answer.expectedState) {
    throw new Error('OAuth state mismatch: la risposta non appartiene a questa richiesta');
  }
  const tokens = await requestTokens(
    authDomain,
    {
      grant_type: 'authorization_code',
      client_id: clientId,
      redirect_uri: redirectUri,
      code: answer.code,
      code_verifier: answer.verifier,
    },
    'Token exchange failed',
  );
  return { accessToken: tokens.access_token, idToken: tokens.id_token, refreshToken: tokens.refresh_token! };
}

export async function refreshHostedUiSession(
  { authDomain, clientId }: HostedSignIn,
  refreshToken: string,
): Promise<SessionTokens> {
  const parameters = { grant_type: 'refresh_token', client_id: clientId, refresh_token: refreshToken };
  const tokens = await requestTokens(authDomain, parameters, 'Token refresh failed');
  return {
    accessToken: tokens.access_token,
    idToken: tokens.id_token,
    refreshToken: tokens.refresh_token ?? refreshToken,
  };
}
