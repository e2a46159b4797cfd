import { createHash } from 'node:crypto';
import { expect, it } from 'vitest';
import { buildAuthorizeUrl, exchangeCodeForTokens } from './hosted-sign-in';

const PAGE = { authDomain: 'https://auth.cloud.it', clientId: 'web', redirectUri: 'https://app.cloud.it/in?x=1' };

it('opens the page with a challenge that only the kept verifier answers', () => {
  const { url, verifier, state } = buildAuthorizeUrl({ ...PAGE, identityProvider: 'Google' });
  const { origin, pathname, searchParams } = new URL(url);
  expect(origin + pathname).toBe('https://auth.cloud.it/oauth2/authorize');
  expect(Object.fromEntries(searchParams)).toEqual({
    response_type: 'code',
    client_id: 'web',
    redirect_uri: PAGE.redirectUri,
    scope: 'openid email',
    state,
    code_challenge: createHash('sha256').update(verifier).digest('base64url'),
    code_challenge_method: 'S256',
    identity_provider: 'Google',
  });
});

it('takes no code that answers another request', async () => {
  const answer = { expectedState: 'a', returnedState: 'b', code: 'c', verifier: 'v' };
  await expect(exchangeCodeForTokens(PAGE, answer)).rejects.toThrow('OAuth state mismatch');
});
