import { expect, it } from 'vitest';
import { memoryKeyStore } from '../../platform/key-store/index.node';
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
  // One turn after the other, so that a busy machine lets the writes through as well.
  for (let turn = 0; turn < 5; turn++) await ms(20);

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
