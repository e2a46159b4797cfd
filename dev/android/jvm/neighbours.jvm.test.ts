import { expect, it, vi } from 'vitest';
import { lanDiscovery } from '../../../src/platform/discovery/index';

vi.mock('expo-network', () => ({}));

const MOTHER = { type: '_pos-till._tcp', name: 'cassa-1' };

it('finds a till by its name for as long as it is known', async () => {
  await lanDiscovery.publish(MOTHER, 47_823);
  expect(await lanDiscovery.resolve(MOTHER, 5000)).toEqual({ address: '127.0.0.1', port: 47_823 });
  expect(await lanDiscovery.resolve({ ...MOTHER, name: 'cassa-2' }, 300)).toBeNull();

  // A till that comes back is known by its new place alone.
  await lanDiscovery.publish(MOTHER, 47_824);
  expect(await lanDiscovery.resolve(MOTHER, 5000)).toEqual({ address: '127.0.0.1', port: 47_824 });
  await lanDiscovery.unpublish();
  expect(await lanDiscovery.resolve(MOTHER, 300)).toBeNull();
});
