import { expect, it } from 'vitest';
import { keyStore } from '../platform/key-store';
import { getOrCreateDeviceToken, resetDeviceToken } from './device-token';

it('gives everybody the same id until the device is wiped', async () => {
  await keyStore.set('pos-device-token', '');
  const [first, second] = await Promise.all([getOrCreateDeviceToken(), getOrCreateDeviceToken()]);
  expect(first).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
  expect(second).toBe(first);
  expect(await getOrCreateDeviceToken()).toBe(first);

  await resetDeviceToken();
  expect(await getOrCreateDeviceToken()).not.toBe(first);
});
