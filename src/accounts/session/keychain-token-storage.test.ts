import { expect, it, vi } from 'vitest';
import { memoryKeyStore } from '../../platform/key-store/index.node';
import { log } from '../../platform/log';
import { withServiceList } from '../../platform/key-store/listed-services';
import { KeychainTokenStorage } from './keychain-token-storage';

const ms = (delay: number) => new Promise((done) => setTimeout(done, delay));

it('brings back after a restart what was last set, and nothing of others', async () => {
  const secrets = memoryKeyStore();
  // The device's own store can't list what it holds, and it takes its time.
  const keyStore = withServiceList({
    get: secrets.get,
    async set(service, value) {
      await ms(value === 'slow' ? 20 : 0);
      await secrets.set(service, value);
    },
    delete: secrets.delete,
  });
  await keyStore.set('pos-device-token', 'device');

  const before = new KeychainTokenStorage(keyStore);
  await before.hydrate();
  before.set('auth.idToken', 'slow');
  before.set('auth.idToken', 'new');
  before.set('auth.accessToken', 'slow');
  before.remove('auth.accessToken');
  before.set('empty', '');
  before.remove('never set');
  expect(before.get('auth.idToken')).toBe('new');
  await before.settled();

  const after = new KeychainTokenStorage(keyStore);
  await after.hydrate();
  expect(['auth.idToken', 'auth.accessToken', 'empty', 'pos-device-token'].map((key) => after.get(key))).toEqual([
    'new',
    null,
    null,
    null,
  ]);
  expect(await keyStore.list('')).toEqual([
    'pos-device-token',
    'com.brimel.pos.auth.token.auth.idToken',
    'com.brimel.pos.auth.token.empty',
  ]);
});

it('refuses to start on a key store that cannot be read', async () => {
  const broken = { ...memoryKeyStore(), list: () => Promise.reject(new Error('locked')) };
  await expect(new KeychainTokenStorage(broken).hydrate()).rejects.toThrow('locked');
});

it('stores what the key store had no room for once there is some', async () => {
  vi.useFakeTimers();
  vi.spyOn(log, 'warn').mockReturnValue();
  const keyStore = memoryKeyStore();
  const storage = new KeychainTokenStorage(keyStore);
  storage.set('auth.refreshToken', 'spent');
  storage.set('till.accounts', 'everybody');
  await vi.advanceTimersByTimeAsync(0);
  const full = () => Promise.reject(new Error('no space left'));
  const faults = [
    vi.spyOn(keyStore, 'set').mockImplementation(full),
    vi.spyOn(keyStore, 'delete').mockImplementation(full),
  ];
  storage.set('auth.refreshToken', 'new');
  storage.remove('till.accounts');
  const isGivenUp = storage.settled().then(() => true);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await isGivenUp).toBe(true);
  for (const fault of faults) fault.mockRestore();
  await vi.advanceTimersByTimeAsync(30_000);
  vi.useRealTimers();
  const after = new KeychainTokenStorage(keyStore);
  await after.hydrate();
  expect(['auth.refreshToken', 'till.accounts'].map((key) => after.get(key))).toEqual(['new', null]);
});
