import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { signToken } from '../../../../dev/cloud/sign-in/jwt';
import { serveUserPool, type ServedUserPool } from '../../../../dev/cloud/sign-in/served-user-pool';
import { AuthClient } from '../auth-client';
import { MemoryTokenStorage, SlotTokenStorage, TOKEN_KEYS } from '../token-storage';
import { userPool } from '../user-pool';
import { AccountStore } from './account-store';

const USERS = ['anna', 'bea', 'carlo'].map((sub) => ({ sub, email: `${sub}@trattoria.it`, password: sub }));
const IN_AN_HOUR = Math.floor(Date.now() / 1000) + 3600;

let pool: ServedUserPool;
beforeAll(async () => void (pool = await serveUserPool({ clientId: 'till', users: USERS })));
afterAll(() => pool.stop());

let storage: MemoryTokenStorage;
let signing: Set<string>;
let barred: Set<string>;
let store: AccountStore;
let rejected: string[];
let url: string;

/** The till as it comes up over what the device has stored. */
function start(): AccountStore {
  const started = new AccountStore({
    storage,
    createClient: (slot, onSessionRejected) =>
      new AuthClient({
        pool: userPool(url, 1000),
        clientId: 'till',
        storage: slot === null ? new MemoryTokenStorage() : new SlotTokenStorage(storage, slot),
        refreshMode: 'rotating',
        onSessionRejected,
      }),
    hasSignedCommands: (userId) => signing.has(userId),
    mayWorkHere: (userId) => !barred.has(userId),
    onActiveRejected: (userId) => rejected.push(userId),
  });
  started.hydrate();
  return started;
}

beforeEach(() => {
  storage = new MemoryTokenStorage();
  signing = new Set();
  barred = new Set();
  rejected = [];
  url = pool.url;
  store = start();
});

function tokens(sub: string, claims: object = {}) {
  const times = { iat: 0, exp: IN_AN_HOUR };
  return {
    accessToken: `access of ${sub}`,
    idToken: signToken({ sub, token_use: 'id', email: `${sub}@trattoria.it`, ...times, ...claims }),
    refreshToken: `refresh of ${sub}`,
  };
}

const link = (...subs: string[]) => subs.forEach((sub) => store.addAccount(tokens(sub)));
const linked = () => store.getSnapshot().accounts.map((account) => account.userId);
const active = () => store.getSnapshot().active?.userId;
const rootRefresh = () => storage.get(TOKEN_KEYS.refresh);

describe('linking', () => {
  it('gives the first account the bare token keys and every other its own, also after one has left', () => {
    link('anna', 'bea');
    expect([rootRefresh(), storage.get('acct.bea.auth.refreshToken')]).toEqual(['refresh of anna', 'refresh of bea']);
    store.removeAccount('anna');
    expect(rootRefresh()).toBeNull();
    link('carlo');
    expect(rootRefresh()).toBe('refresh of carlo');
    expect(linked()).toEqual(['bea', 'carlo']);
  });

  it.each([
    [{ name: ' Anna Però ', given_name: 'x' }, 'Anna Però'],
    [{ given_name: 'Anna', family_name: ' Però' }, 'Anna Però'],
    [{ family_name: 'Però', name: 7 }, 'Però'],
    [{}, 'anna@trattoria.it'],
    [{ email: undefined }, 'anna'],
  ])('calls the person of %o %s', (claims, name) => {
    expect(store.addAccount(tokens('anna', claims)).displayName).toBe(name);
  });

  it('refuses a token that names nobody', () => {
    expect(() => store.addAccount(tokens(' '))).toThrow('id token senza sub');
    expect(() => store.addAccount({ ...tokens('anna'), idToken: 'junk' })).toThrow('id token senza sub');
    expect(linked()).toEqual([]);
  });

  it('keeps the PIN of an account that signs in again', () => {
    link('anna');
    store.setProtection('anna', 'pin', '12345');
    store.verifyPin('anna', '00000');
    link('anna');
    expect(store.getSnapshot().accounts).toMatchObject([{ protection: 'pin', pinLength: 5, failedPins: 0 }]);
    expect(store.verifyPin('anna', '12345')).toBe('ok');
  });
});

it('protects whoever only comes to sign, unless they have a PIN already', () => {
  link('anna', 'bea');
  store.setProtection('bea', 'pin', '12345');
  for (const sub of ['anna', 'bea', 'carlo']) store.addAccount(tokens(sub), { guarded: true });
  expect(store.getSnapshot().accounts.map(({ protection }) => protection)).toEqual(['password', 'pin', 'password']);
});

describe('after a restart', () => {
  it('the till has the same people, lock and minutes', () => {
    link('anna', 'bea');
    store.setActive('bea');
    store.setAutoLockMinutes(15);
    store.updateProfile('bea', { displayName: 'Bea', roleName: 'waiter' });
    store.updateProfile('bea', { displayName: null, roleName: null });
    store.lock();
    const before = store.getSnapshot();
    expect(before.active).toMatchObject({ displayName: 'Bea', roleName: null });
    expect(start().getSnapshot()).toEqual(before);
  });

  it.each([
    ['a list of another version', '{"v":2,"accounts":[]}'],
    ['a list that is cut off', '{"v":1,"acc'],
    ['no list', null],
  ])('a till with %s takes in whoever was signed in before it had one', (_, stored) => {
    const session = tokens('anna');
    storage.set(TOKEN_KEYS.id, session.idToken);
    if (stored) storage.set('till.accounts', stored);
    expect(start().getSnapshot().accounts).toEqual([]);

    storage.set(TOKEN_KEYS.refresh, session.refreshToken);
    expect(start().getSnapshot()).toMatchObject({ active: { userId: 'anna', hasSession: true }, locked: false });
    storage.remove(TOKEN_KEYS.id);
    expect(start().getSnapshot().active?.userId).toBe('anna');
  });
});

describe('leaving', () => {
  it('hands the till over locked, and leaves it as it is when nobody remains', () => {
    link('anna', 'bea');
    store.setActive('anna');
    store.removeAccount('anna');
    expect([active(), store.getSnapshot().locked]).toEqual(['bea', true]);
    store.setActive('bea');
    store.removeAccount('bea');
    expect([active(), store.getSnapshot().locked]).toEqual([undefined, false]);
  });

  it('keeps the session of an account until the last command it signed is sent', () => {
    link('anna', 'bea');
    store.setProtection('anna', 'pin', '1234');
    signing.add('anna');
    store.removeAccount('anna');
    store.setActive('anna');
    expect(linked()).toEqual(['bea']);
    expect(active()).toBeUndefined();
    expect(store.verifyPin('anna', '1234')).toBe('passwordRequired');
    store.purgeHiddenSessions();
    expect(store.sessionFor('anna')?.hasStoredSession()).toBe(true);

    link('anna');
    expect(linked()).toEqual(['anna', 'bea']);
    expect(store.verifyPin('anna', '1234')).toBe('ok');

    store.removeAccount('anna');
    signing.clear();
    store.purgeHiddenSessions();
    expect(store.sessionFor('anna')).toBeNull();
    expect(rootRefresh()).toBeNull();
  });

  it('forgets everybody, hidden ones too, but not the minutes', () => {
    link('anna', 'bea');
    signing.add('bea');
    store.removeAccount('bea');
    store.setAutoLockMinutes(5);
    store.forgetAll();
    expect(store.getSnapshot()).toMatchObject({ accounts: [], active: null, locked: false, autoLockMinutes: 5 });
    expect([rootRefresh(), storage.get('acct.bea.auth.refreshToken')]).toEqual([null, null]);
  });
});

describe('somebody on trial', () => {
  const tryOut = (sub: string) => store.addAccount(tokens(sub), { onTrial: true });

  it('is linked when admitted, and gone when the app dies before', () => {
    link('anna');
    tryOut('bea');
    store.purgeHiddenSessions();
    expect([linked(), store.sessionFor('bea')?.hasStoredSession()]).toEqual([['anna'], true]);
    store.admit('bea');
    tryOut('bea');
    expect(linked()).toEqual(['anna', 'bea']);

    tryOut('carlo');
    store = start();
    store.purgeHiddenSessions();
    expect([linked(), store.sessionFor('carlo')]).toEqual([['anna', 'bea'], null]);
  });

  it('goes on signing what they had queued, when they are refused', () => {
    link('anna');
    signing.add('anna');
    store.removeAccount('anna');
    tryOut('anna');
    store.removeAccount('anna');
    expect([linked(), store.sessionFor('anna')?.hasStoredSession()]).toEqual([[], true]);
  });
});

it('never puts to work who may not work where the till is open', () => {
  link('anna', 'bea', 'carlo');
  store.setActive('anna');
  barred.add('bea');
  store.setActive('bea');
  expect(store.getSnapshot()).toMatchObject({ active: { userId: 'anna' }, locked: true });
  store.removeAccount('anna');
  expect(active()).toBe('carlo');
  store.removeAccount('carlo');
  expect(store.getSnapshot()).toMatchObject({ active: null, locked: true });
});

describe('a PIN', () => {
  it.each(['123', '1234567', '12a4', ' 1234', '١٢٣٤', undefined])('cannot be %s', (pin) => {
    link('anna');
    expect(() => store.setProtection('anna', 'pin', pin)).toThrow('PIN di 4-6 cifre');
    expect(store.getSnapshot().accounts[0]?.protection).toBe('none');
  });

  it('lets its person in until the fifth wrong one in a row', () => {
    link('anna', 'bea');
    store.setActive('anna');
    store.setProtection('anna', 'pin', '1234');
    const tries = (...pins: string[]) => pins.map((pin) => store.verifyPin('anna', pin));
    expect(tries('1', '2', '3', '4', '1234')).toEqual(['wrong', 'wrong', 'wrong', 'wrong', 'ok']);
    tries('1', '2', '3', '4');
    // Counted on the device: a restart gives no new attempts.
    store = start();
    expect(store.verifyPin('anna', '5')).toBe('passwordRequired');
    expect(store.getSnapshot()).toMatchObject({
      locked: true,
      active: { protection: 'password', passwordForced: true },
    });
  });

  it('may be tried again after a rest that grows, that no restart shortens and no clock', () => {
    vi.useFakeTimers({ toFake: ['performance', 'Date'] });
    link('anna');
    store.setProtection('anna', 'pin', '1234');
    for (let wrong = 0; wrong < 5; wrong++) store.verifyPin('anna', '0000');
    const restMinutes = () => store.pinRestMs('anna') / 60_000;
    expect([restMinutes(), store.verifyPin('anna', '1234')]).toEqual([1, 'passwordRequired']);
    vi.advanceTimersByTime(50_000);
    vi.setSystemTime(Date.now() + 86_400_000);
    store = start();
    expect(restMinutes()).toBe(1);
    vi.advanceTimersByTime(60_000);
    expect([store.verifyPin('anna', '0000'), restMinutes()]).toEqual(['passwordRequired', 5]);
    vi.advanceTimersByTime(300_000);
    expect(store.verifyPin('anna', '1234')).toBe('ok');
    expect(store.getSnapshot().accounts).toMatchObject([{ protection: 'pin', passwordForced: false, failedPins: 0 }]);
    vi.useRealTimers();
  });

  it('is gone once the password was asked for and given', () => {
    link('anna');
    store.setProtection('anna', 'pin', '1234');
    for (let wrong = 0; wrong < 5; wrong++) store.verifyPin('anna', '0000');
    link('anna');
    expect(store.getSnapshot().accounts).toMatchObject([{ protection: 'password', pinLength: null }]);
    expect(store.verifyPin('anna', '1234')).toBe('wrong');
  });
});

describe('a password', () => {
  beforeEach(() => link('anna', 'bea'));

  it('renews the session of its own person only', async () => {
    expect(await store.verifyPassword('anna', 'bea')).toBe('wrong');
    expect(rootRefresh()).toBe('refresh of anna');
    expect(await store.verifyPassword('anna', 'anna')).toBe('ok');
    expect(rootRefresh()).not.toBe('refresh of anna');
    url = 'http://127.0.0.1:1/';
    expect(await start().verifyPassword('anna', 'anna')).toBe('unavailable');
  });

  it('does not bring back an account that was removed meanwhile', async () => {
    const check = store.verifyPassword('anna', 'anna');
    store.removeAccount('anna');
    expect(await check).toBe('wrong');
    expect(linked()).toEqual(['bea']);
  });
});

it('tells of a refused session, and asks for a new sign-in only when its person is at work', async () => {
  for (const sub of ['anna', 'bea']) store.addAccount(tokens(sub, { exp: 1 }));
  store.setActive('anna');
  let published = 0;
  store.subscribe(() => published++);

  await store.sessionFor('bea')!.getIdToken();
  expect(published).toBe(1);
  expect(rejected).toEqual([]);
  await store.sessionFor('anna')!.getIdToken();
  expect(rejected).toEqual(['anna']);
  expect(store.getSnapshot().accounts.map((account) => account.hasSession)).toEqual([false, false]);
});
