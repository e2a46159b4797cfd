import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { verifyIdToken } from '../../../dev/cloud/sign-in/jwt';
import { serveUserPool, type ServedUserPool } from '../../../dev/cloud/sign-in/served-user-pool';
import { openTillDb } from '../../store/db/open-till';
import { attachServerContactRecorder, noteServerDate } from '../../store/server-clock';
import { AuthClient } from './auth-client';
import { MemoryTokenStorage, TOKEN_KEYS } from './token-storage';
import { userPool } from './user-pool';

const ANNA = { sub: 'anna', email: 'anna@trattoria.it', password: ' Pepe 1', name: 'Anna Però' };
const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;

let pool: ServedUserPool;
let storage: MemoryTokenStorage;
const onSessionRejected = vi.fn();

beforeEach(async () => {
  // On the second, so that a token's life can be counted from here.
  vi.useFakeTimers({ toFake: ['Date', 'performance'], now: new Date('2026-12-22T12:00:00Z') });
  storage = new MemoryTokenStorage();
  onSessionRejected.mockClear();
  pool = await serveUserPool({
    clientId: 'till',
    reuseGraceSeconds: 0,
    users: [
      ANNA,
      { ...ANNA, sub: 'bea', email: 'bea@trattoria.it', needs: 'confirmation' },
      { ...ANNA, sub: 'carlo', email: 'carlo@trattoria.it', needs: 'newPassword' },
    ],
  });
});

afterEach(async () => {
  vi.useRealTimers();
  await pool.stop();
});

const client = (url = pool.url, timeoutMs = 5000) =>
  new AuthClient({
    pool: userPool(url, timeoutMs),
    clientId: 'till',
    storage,
    refreshMode: 'rotating',
    onSessionRejected,
  });

async function signedIn() {
  const anna = client();
  await anna.signIn(ANNA.email, ANNA.password);
  return anna;
}

const later = (ms: number) => vi.advanceTimersByTime(ms);
const refreshToken = () => storage.get(TOKEN_KEYS.refresh);

describe('signing in', () => {
  it('keeps the session of whoever types the e-mail in capitals, and the password as typed', async () => {
    const tokens = await client().signIn('  Anna@Trattoria.it ', ANNA.password);
    expect(verifyIdToken(tokens.idToken)).toMatchObject({ sub: 'anna', name: 'Anna Però' });
    expect(await client().getIdToken()).toBe(tokens.idToken);
  });

  it.each([
    [ANNA.email, 'wrong', { name: 'NotAuthorizedException' }],
    ['nobody@trattoria.it', 'wrong', { name: 'UserNotFoundException' }],
    ['bea@trattoria.it', ANNA.password, { name: 'UserNotConfirmedException' }],
    ['carlo@trattoria.it', ANNA.password, { message: 'Unsupported auth challenge: NEW_PASSWORD_REQUIRED' }],
  ])('tells why %s stays outside, and stores nothing', async (email, password, error) => {
    await expect(client().signIn(email, password)).rejects.toMatchObject(error);
    expect(client().hasStoredSession()).toBe(false);
    expect(await client().getIdTokenResult()).toEqual({ status: 'noSession' });
  });

  it('is throttled after five wrong passwords', async () => {
    for (let i = 0; i < 5; i++)
      await client()
        .signIn(ANNA.email, 'wrong')
        .catch(() => {});
    await expect(client().signIn(ANNA.email, ANNA.password)).rejects.toMatchObject({
      name: 'TooManyRequestsException',
    });
  });
});

describe('a valid id token', () => {
  it('is given out until it has a minute left, then renewed once for everybody who asks', async () => {
    const anna = await signedIn();
    const [first, spent] = [await anna.getIdToken(), refreshToken()];
    later(HOUR_MS - 61_000);
    expect(await anna.getIdToken()).toBe(first);

    later(1000);
    const answers = await Promise.all([anna.getIdToken(), anna.getIdToken(), anna.getIdToken()]);
    expect(new Set(answers).size).toBe(1);
    expect(answers[0]).not.toBe(first);
    expect(pool.asked).toEqual(['InitiateAuth', 'GetTokensFromRefreshToken']);
    expect(refreshToken()).not.toBe(spent);

    later(HOUR_MS);
    expect(await anna.getIdTokenResult()).toMatchObject({ status: 'ok' });
  });

  it.each([-10, 70])('lives by the cloud’s clock on a device that is %i minutes ahead', async (minutesAhead) => {
    const detach = attachServerContactRecorder(openTillDb(':memory:'));
    const anna = await signedIn();
    const first = await anna.getIdToken();
    const cloudDate = new Date().toUTCString();
    vi.setSystemTime(Date.now() + minutesAhead * MINUTE_MS);
    noteServerDate(cloudDate);

    later(58 * MINUTE_MS);
    expect(await anna.getIdToken()).toBe(first);
    later(MINUTE_MS);
    expect(await anna.getIdToken()).not.toBe(first);
    detach();
  });

  it('can be had again after the app has died while it stored a renewal', async () => {
    const anna = await signedIn();
    later(HOUR_MS);
    const store = storage.set.bind(storage);
    vi.spyOn(storage, 'set').mockReturnValue().mockImplementationOnce(store);
    await anna.getIdToken();
    vi.mocked(storage.set).mockRestore();

    later(HOUR_MS);
    expect(await client().getIdTokenResult()).toMatchObject({ status: 'ok' });
  });

  it('ends with the session when the refresh token was used elsewhere', async () => {
    const anna = await signedIn();
    const stolen = refreshToken()!;
    later(HOUR_MS);
    await anna.getIdToken();
    later(HOUR_MS);
    storage.set(TOKEN_KEYS.refresh, stolen);

    expect(await anna.getIdTokenResult()).toEqual({ status: 'rejected' });
    expect(onSessionRejected).toHaveBeenCalledTimes(1);
    expect(Object.values(TOKEN_KEYS).map((key) => storage.get(key))).toEqual([null, null, null]);
    pool.asked.length = 0;
    expect(await anna.getIdTokenResult()).toEqual({ status: 'noSession' });
    expect(pool.asked).toEqual([]);
  });

  it('waits for better times when the pool is busy, silent or replaced by a login page', async () => {
    await signedIn();
    const kept = refreshToken();
    later(HOUR_MS);
    pool.refuseNext('TooManyRequestsException');
    expect(await client().getIdTokenResult()).toEqual({ status: 'unavailable' });

    const hotel = createServer((request, response) => {
      if (request.url === '/page') response.end('<html>Accetta le condizioni</html>');
    });
    await new Promise<void>((done) => hotel.listen(0, done));
    const address = `http://127.0.0.1:${(hotel.address() as AddressInfo).port}`;
    expect(await client(`${address}/page`).getIdTokenResult()).toEqual({ status: 'unavailable' });
    expect(await client(`${address}/silence`, 50).getIdTokenResult()).toEqual({ status: 'unavailable' });
    await expect(client(`${address}/silence`, 50).signIn(ANNA.email, ANNA.password)).rejects.toMatchObject({
      name: 'TimeoutError',
    });
    hotel.closeAllConnections();
    hotel.close();

    expect(refreshToken()).toBe(kept);
    expect(onSessionRejected).not.toHaveBeenCalled();
    expect(await client().getIdTokenResult()).toMatchObject({ status: 'ok' });
  });
});

describe('a renewal that answers late', () => {
  it.each(['granted', 'refused'])('leaves a newer session alone when it is %s', async (outcome) => {
    const anna = await signedIn();
    later(HOUR_MS);
    const release = pool.holdRenewals();
    const late = anna.getIdTokenResult();
    await vi.waitFor(() => expect(pool.asked).toContain('GetTokensFromRefreshToken'));
    const newer = await anna.signIn(ANNA.email, ANNA.password);
    if (outcome === 'refused') pool.refuseNext('NotAuthorizedException');
    release();

    expect(await late).toEqual({ status: 'ok', idToken: newer.idToken });
    expect(refreshToken()).toBe(newer.refreshToken);
    expect(onSessionRejected).not.toHaveBeenCalled();
  });

  it("never answers with the token of the slot's next person", async () => {
    const anna = await signedIn();
    later(HOUR_MS);
    const release = pool.holdRenewals();
    const late = anna.getIdTokenResult();
    await vi.waitFor(() => expect(pool.asked).toContain('GetTokensFromRefreshToken'));
    anna.retire();
    await signedIn();
    release();

    expect(await late).toEqual({ status: 'noSession' });
    expect(await anna.getIdToken()).toBeNull();
    expect(await client().getIdToken()).not.toBeNull();
  });
});
