import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { verifyIdToken } from '../../../dev/cloud/sign-in/jwt';
import { serveUserPool, type ServedUserPool } from '../../../dev/cloud/sign-in/served-user-pool';

const USERS = ['anna', 'bea'].map((sub) => ({ sub, email: `${sub}@trattoria.it`, password: sub }));

let pool: ServedUserPool;
beforeAll(async () => {
  pool = await serveUserPool({ clientId: 'till', users: USERS });
  vi.stubEnv('EXPO_PUBLIC_SIGN_IN_URL', pool.url);
  vi.stubEnv('EXPO_PUBLIC_COGNITO_POS_CLIENT_ID', 'till');
});
afterAll(() => pool.stop());

/** The app as it comes up; with what the device's key store held when it went down. */
async function start() {
  const kept = (await import('../../platform/key-store')).keyStore;
  const secrets = await Promise.all((await kept.list('')).map(async (service) => [service, await kept.get(service)]));
  vi.resetModules();
  const { keyStore } = await import('../../platform/key-store');
  for (const [service, secret] of secrets) await keyStore.set(service!, secret!);

  const till = {
    ...(await import('./auth')),
    ...(await import('./linked-accounts/till-accounts')),
    ...(await import('./session-expired')),
    ...(await import('../shell/auto-lock')),
    ...(await import('../../ui/kit/user-activity')),
  };
  await till.hydrateAuth();
  const drawn = (text: () => string | undefined) => renderToStaticMarkup(createElement(text));
  const toldToSignIn = () => drawn(() => till.useSessionExpired()?.userId);
  const isLocked = () => drawn(() => String(till.useTillAccounts().locked)) === 'true';
  return { ...till, toldToSignIn, isLocked };
}

let till: Awaited<ReturnType<typeof start>>;
beforeEach(async () => {
  till = await start();
  till.forgetAllAccounts();
  await till.authClient.signIn('anna@trattoria.it', 'anna');
});

/** The back office ends a session, and its id token runs out. */
async function loseSession(sub: string) {
  pool.endSessions(sub);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_600_000 });
  expect(await till.authClient.getIdToken()).toBeNull();
  vi.useRealTimers();
}

it('speaks for whoever is at work, also after a restart', async () => {
  await till.signInAccount('bea@trattoria.it', 'bea');
  expect(till.authClient.currentEmail()).toBe('anna@trattoria.it');
  till.setActiveAccount('bea');

  till = await start();
  expect(verifyIdToken((await till.authClient.getIdToken())!)?.sub).toBe('bea');
  till.authClient.signOut();
  expect(till.listAccounts()).toMatchObject([{ userId: 'anna', hasSession: true }]);
});

it('signs for somebody who has left the till, until a restart finds nothing more to sign', async () => {
  till.setSignedCommandsProbe(() => true);
  till.authClient.signOut();
  expect(till.authClient.hasStoredSession()).toBe(false);
  expect(await till.authClient.getIdToken()).toBeNull();
  expect(await till.signerTokenFor('anna')).toMatchObject({ status: 'ok' });

  till = await start();
  expect(await till.signerTokenFor('anna')).toEqual({ status: 'noSession' });
});

it.each([
  { after: 'a crash in the middle of the work', minutes: 4, locked: false },
  { after: 'a night', minutes: 8 * 60, locked: true },
  { after: 'a night and a clock that was set back', minutes: -60, locked: true },
])('is locked after $after: $locked', async ({ minutes, locked }) => {
  till.setAutoLockMinutes(5);
  till.noteUserActivity();
  const stop = till.startAutoLock(5, till.lockTill);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + minutes * 60_000 });
  till = await start();
  vi.useRealTimers();
  expect(till.isLocked()).toBe(locked);
  stop();
});

describe('an expired session', () => {
  it('is told to its own person, who signs in again at the lock page while others are on the till', async () => {
    await till.signInAccount('bea@trattoria.it', 'bea');
    await loseSession('anna');
    expect(till.toldToSignIn()).toBe('anna');
    till.setActiveAccount('bea');
    expect(till.toldToSignIn()).toBe('');

    till.setActiveAccount('anna');
    expect(till.leaveExpiredSession('anna')).toBe('locked');
    expect(till.toldToSignIn()).toBe('');
    expect(till.listAccounts()).toMatchObject([{ userId: 'anna' }, { userId: 'bea' }]);
  });

  it('takes the last person to the login screen', async () => {
    await loseSession('anna');
    expect(till.leaveExpiredSession('anna')).toBe('alone');
    expect(till.listAccounts()).toMatchObject([{ userId: 'anna', hasSession: false }]);
  });

  it('is forgotten with the new sign-in', async () => {
    await loseSession('anna');
    await till.authClient.signIn('anna@trattoria.it', 'anna');
    expect(till.toldToSignIn()).toBe('');
  });
});
