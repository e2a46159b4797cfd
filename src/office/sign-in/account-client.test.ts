import { expect, it } from 'vitest';
import { signToken } from '../../../dev/cloud/sign-in/jwt';
import { MemoryTokenStorage } from '../../accounts/session/token-storage';
import type { UserPool } from '../../accounts/session/user-pool';
import { AccountClient, providersFromIdToken } from './account-client';

const TOKENS = { AccessToken: 'access', IdToken: 'id', RefreshToken: 'refresh' };

it.each([
  ['changed', (client: AccountClient) => client.changePassword('old', 'new'), 'ChangePassword'],
  ['reset', (client: AccountClient) => client.confirmPasswordReset('a@b.it', '1', 'new'), 'ConfirmForgotPassword'],
])('a %s password ends every session', async (_, change, operation) => {
  const asked: [string, object][] = [];
  const pool: UserPool = async <Answer>(name: string, parameters: object) => {
    asked.push([name, parameters]);
    return { AuthenticationResult: TOKENS } as Answer;
  };
  const client = new AccountClient({
    pool,
    clientId: 'web',
    storage: new MemoryTokenStorage(),
    refreshMode: 'rotating',
  });
  await expect(client.changePassword('old', 'new')).rejects.toThrow('Not signed in');
  await client.signIn('a@b.it', 'old');
  asked.length = 0;

  await change(client);
  expect(asked[0]?.[0]).toBe(operation);
  expect(asked.at(-1)).toEqual(['GlobalSignOut', { AccessToken: 'access' }]);
  expect(client.hasStoredSession()).toBe(false);
});

it.each([
  [
    [{ providerName: 'Google' }, { providerName: 1 }, null, { providerName: 'Apple' }],
    ['Google', 'Apple'],
  ],
  ['[{"providerName":"Google"}]', ['Google']],
  ['[{"provid', []],
  [{ providerName: 'Google' }, []],
  [undefined, []],
])('reads the providers of %j', (identities, providers) => {
  const claims = { sub: 'anna', token_use: 'id' as const, iat: 0, exp: 0, identities };
  expect(providersFromIdToken(signToken(claims))).toEqual(providers);
});
